// Included once for each width: LANES doubles in a register, for sections of CHANNELS channels side by side;
// LANES_TARGET the instructions that they need.
// No standard headers in here: their inline functions must not be compiled for another processor.

#define LANES_INLINE LANES_TARGET [[gnu::always_inline]] inline

constexpr int Channels = CHANNELS;
constexpr int Depth = LANES / Channels; // sections in a register

struct Section {
    Vector b0, b1, b2, negA1, negA2;
    Vector s1, s2;

    // From now on inputs reach the memory directly, as if they had gone through the output: so the memory
    // doesn't wait for it.
    LANES_INLINE void Start()
    {
        b1 = b1 + negA1 * b0;
        b2 = b2 + negA2 * b0;
    }
    LANES_INLINE Vector Step(Vector x)
    {
        Vector y = b0 * x + s1, old = s1;
        s1 = b1 * x + s2 + negA1 * old;
        s2 = b2 * x + negA2 * old;
        if (IsBeyond(y)) [[unlikely]] {
            Vector clipped = Clip(y, 10), excess = y - clipped;
            s1 = Clip(s1 - negA1 * excess, 1000); // and no memory of what isn't a number
            s2 = Clip(s2 - negA2 * excess, 1000);
            return clipped;
        }
        return y;
    }
    LANES_INLINE void KeepIdle(const Section& old, const Vector& idle)
    {
        s1 = Keep(s1, old.s1, idle);
        s2 = Keep(s2, old.s2, idle);
    }
    LANES_INLINE void Store(int lane, double* history) const
    {
        history[2] = GetLane(s1, lane);
        history[0] = GetLane(s2, lane);
    }
};

// Each section works one sample behind the one before it, so that within a step none waits for another.
struct Pipeline {
    LANES_TARGET Pipeline(const Chains& newChains, int newLength) : chains(newChains), length(newLength)
    {
        for (int i = 0; i < count; i++) {
            using Coefficients = OxAudioFilters::SectionCoefficients;
            static constexpr Coefficients nothing = {};
            static constexpr double silence[4] = {};
            const Coefficients* f[4];
            const double* h[4];
            for (int lane = 0; lane < LANES; lane++) {
                int k = i * Depth + lane / Channels;
                bool exists = Depth == 1 || k < chains.count;
                int filter = k * chains.stride + lane % Channels * chains.channelStride;
                f[lane] = exists ? &chains.filters[filter] : &nothing;
                h[lane] = exists ? GetHistory(k, lane) : silence;
            }
            outputs[i] = Vector{};
            // Whole registers at once; filled lane by lane, each would be waited for.
            sections[i] = {Get(f, &Coefficients::b0),
                           Get(f, &Coefficients::b1),
                           Get(f, &Coefficients::b2),
                           Get(f, &Coefficients::negA1),
                           Get(f, &Coefficients::negA2),
                           Get(h, 2),
                           Get(h, 0)};
            sections[i].Start();
        }
    }

    LANES_TARGET void Store() const
    {
        for (int i = 0; i < count; i++)
            for (int lane = 0; lane < LANES; lane++) {
                int k = i * Depth + lane / Channels;
                if (Depth == 1 || k < chains.count)
                    sections[i].Store(lane, GetHistory(k, lane));
            }
    }

    // Near the ends of the block only some sections have a sample to work on.
    LANES_TARGET [[gnu::noinline]] void StepAtEdge(int time)
    {
        Vector input = time < length ? Read(time) : Vector{};
        for (int i = count - 1; i >= 0; i--) {
            int first = time - i * Depth, last = first - (Depth - 1); // samples of this register's sections
            if (first < 0 || last >= length)
                continue; // nothing to do for any of them
            Section old = sections[i];
            outputs[i] = sections[i].Step(Shift(i ? outputs[i - 1] : input, outputs[i]));
            if (Depth > 1 && (last < 0 || first >= length))
                sections[i].KeepIdle(old, GetIdle(first, length));
        }
        if (time >= chains.count - 1)
            Write(time, outputs[count - 1]);
    }

    // The steps at which all sections work. A count that is known lets them stay in registers.
    template <int FixedCount>
    LANES_TARGET void StepInside(int from, int to)
    {
        Section section[FixedCount];
        Vector output[FixedCount];
        for (int i = 0; i < FixedCount; i++) {
            section[i] = sections[i];
            output[i] = outputs[i];
        }
        for (int time = from; time < to; time++) {
#pragma GCC unroll 5
            for (int i = FixedCount - 1; i > 0; i--)
                output[i] = section[i].Step(Shift(output[i - 1], output[i]));
            output[0] = section[0].Step(Shift(Read(time), output[0]));
            Write(time, output[FixedCount - 1]);
        }
        for (int i = 0; i < FixedCount; i++) {
            sections[i] = section[i];
            outputs[i] = output[i];
        }
    }

    LANES_TARGET void StepInside(int from, int to)
    {
        for (int time = from; time < to; time++) {
            for (int i = count - 1; i > 0; i--)
                outputs[i] = sections[i].Step(Shift(outputs[i - 1], outputs[i]));
            outputs[0] = sections[0].Step(Shift(Read(time), outputs[0]));
            Write(time, outputs[count - 1]);
        }
    }

    LANES_INLINE static Vector Get(const OxAudioFilters::SectionCoefficients* const* f,
                                   double OxAudioFilters::SectionCoefficients::* value)
    {
        return Gather(f[0]->*value, f[1 % LANES]->*value, f[2 % LANES]->*value, f[3 % LANES]->*value);
    }
    LANES_INLINE static Vector Get(const double* const* h, int i)
    {
        return Gather(h[0][i], h[1 % LANES][i], h[2 % LANES][i], h[3 % LANES][i]);
    }
    LANES_INLINE double* GetHistory(int k, int lane) const
    {
        return chains.channels[lane % Channels].states[k * chains.stride].history;
    }
    LANES_INLINE Vector Read(int time) const
    {
        return Spread(chains.channels[0].source[time], chains.channels[Channels - 1].source[time]);
    }
    LANES_INLINE void Write(int time, const Vector& output) const
    {
        int delay = chains.count - 1;
        for (int c = 0; c < Channels; c++)
            chains.channels[c].destination[time - delay] =
                float(GetLane(output, delay % Depth * Channels + c));
    }

    const Chains chains;
    const int length;
    const int count = (chains.count + Depth - 1) / Depth; // of registers
    Section sections[MaxSections];
    Vector outputs[MaxSections];
};

// Sample by sample through all sections, for blocks too short to fill the pipeline.
LANES_TARGET inline void RunShort(const Chains& chains, int length)
{
    const auto &left = chains.channels[0], &right = chains.channels[Channels - 1];
    Section sections[MaxSections];
    for (int k = 0; k < chains.count; k++) {
        // Whole registers at once; filled lane by lane, each would be waited for.
        const auto &a = chains.filters[k * chains.stride], &b = (&a)[chains.channelStride];
        int state = k * chains.stride;
        sections[k] = {Spread(a.b0, b.b0),
                       Spread(a.b1, b.b1),
                       Spread(a.b2, b.b2),
                       Spread(a.negA1, b.negA1),
                       Spread(a.negA2, b.negA2),
                       Spread(left.states[state].history[2], right.states[state].history[2]),
                       Spread(left.states[state].history[0], right.states[state].history[0])};
        sections[k].Start();
    }
    for (int time = 0; time < length; time++) {
        Vector x = Spread(left.source[time], right.source[time]);
        for (int k = 0; k < chains.count; k++)
            x = sections[k].Step(x);
        left.destination[time] = float(GetLane(x, 0));
        right.destination[time] = float(GetLane(x, Channels - 1));
    }
    for (int k = 0; k < chains.count; k++)
        for (int lane = 0; lane < Channels; lane++)
            sections[k].Store(lane, chains.channels[lane].states[k * chains.stride].history);
}

// What a section that moves stores.
struct Integrators {
    Vector band, low, lastInput;

    LANES_INLINE void Calm(const OxAudioFilters::MovingSection& section, int point, const Vector& calming)
    {
        band = band * calming;
        if (section.IsNearHalf(point))
            low = low * calming + (lastInput + lastInput) * (1.0 - calming);
        else if (OxAudioFilters::IsBand(section.type))
            low = low * calming;
    }
    // Where the output is clipped the memory shrinks as well, else it would go on sounding for longer.
    LANES_TARGET [[gnu::noinline]] void Limit(const Vector& output)
    {
        for (int lane = 0; lane < LANES; lane++) {
            double level = std::fabs(GetLane(output, lane)), scale = level <= 10 ? 1 : 10 / level;
            for (Vector* value : {&band, &low, &lastInput}) {
                double shrunk = GetLane(*value, lane) * (value == &lastInput ? 1 : scale);
                SetLane(*value, lane, std::isfinite(shrunk) ? shrunk : 0);
            }
        }
    }
};

struct MovingSection : Integrators {
    Vector keep, couple, pull, direct, fromBand, fromLow;
    LANES_INLINE Vector Step(Vector x)
    {
        Vector e = (x + lastInput) - low, oldBand = band;
        band = keep * band + couple * e;
        low = (low + couple * oldBand) + pull * e;
        lastInput = x;
        Vector y = direct * x + (fromBand * band + fromLow * low);
        if (IsBeyond(y)) [[unlikely]] {
            Integrators memory = *this; // so that this one can stay in registers
            memory.Limit(y);
            static_cast<Integrators&>(*this) = memory;
            y = Clip(y, 10);
        }
        return y;
    }
};

#if LANES <= 2
struct MovingRun {
    const MovingChains& chains;
    const OxAudioFilters::Channel &left = chains.channels[0], &right = chains.channels[Channels - 1];
    Integrators memory[MaxSections];

    LANES_INLINE explicit MovingRun(const MovingChains& newChains) : chains(newChains)
    {
        for (int k = 0; k < chains.count; k++) {
            const double *a = left.states[k].history, *b = right.states[k].history;
            const OxAudioFilters::MovingSection& section = chains.sections[k];
            memory[k] = {Spread(a[0], b[0]), Spread(a[1], b[1]), Spread(a[2], b[2])};
            memory[k].Calm(
                section, 0,
                Spread(section.GetFirstCalming(left.states[k]), section.GetFirstCalming(right.states[k])));
        }
    }

    LANES_INLINE void Store(int lastPoint) const
    {
        for (int k = 0; k < chains.count; k++)
            for (int lane = 0; lane < Channels; lane++)
                chains.channels[lane].states[k] = {
                    {GetLane(memory[k].band, lane), GetLane(memory[k].low, lane),
                     GetLane(memory[k].lastInput, lane), chains.sections[k].damping[lastPoint],
                     chains.sections[k].tangent[lastPoint]}};
    }

    LANES_INLINE void Load(MovingSection& section, int k, int point, bool starts) const
    {
        const OxAudioFilters::MovingSection& s = chains.sections[k];
        if (double calming = s.calming[point]; starts && calming != 1)
            section.Calm(s, point, Spread(calming, calming));
        auto get = [point](const double* values) OX_INLINE { return Spread(values[point], values[point]); };
        section.keep = get(s.keep), section.couple = get(s.couple), section.pull = get(s.pull);
        section.direct = get(s.direct), section.fromBand = get(s.fromBand), section.fromLow = get(s.fromLow);
    }

    // All samples with the sections in registers, where these are few.
    template <int Count>
    LANES_INLINE void RunFew(int length)
    {
        MovingSection sections[Count];
        for (int k = 0; k < Count; k++)
            static_cast<Integrators&>(sections[k]) = memory[k];
        for (int point = 0, time = 0; time < length; point++) {
            for (int k = 0; k < Count; k++)
                Load(sections[k], k, point, true);
            for (int end = std::min(time + chains.interval, length); time < end; time++) {
                Vector x = Read(time);
                for (int k = 0; k < Count; k++)
                    x = sections[k].Step(x);
                Write(time, x);
            }
        }
        std::copy_n(sections, Count, memory);
    }

    // A few samples through one section after the other, as loading one takes as long as a step.
    template <int Count>
    LANES_INLINE void RunTogether(int point, int time)
    {
        Vector x[Count];
        for (int i = 0; i < Count; i++)
            x[i] = Read(time + i);
        for (int k = 0; k < chains.count; k++) {
            MovingSection section;
            static_cast<Integrators&>(section) = memory[k];
            Load(section, k, point, time % chains.interval == 0);
            for (int i = 0; i < Count; i++)
                x[i] = section.Step(x[i]);
            memory[k] = section;
        }
        for (int i = 0; i < Count; i++)
            Write(time + i, x[i]);
    }

    LANES_INLINE void RunMany(int length)
    {
        for (int point = 0, time = 0; time < length; point++) {
            int end = std::min(time + chains.interval, length);
            for (; time + 3 < end; time += 4)
                RunTogether<4>(point, time);
            for (; time < end; time++)
                RunTogether<1>(point, time);
        }
    }

    LANES_INLINE Vector Read(int time) const { return Spread(left.source[time], right.source[time]); }
    LANES_INLINE void Write(int time, const Vector& y) const
    {
        left.destination[time] = float(GetLane(y, 0));
        right.destination[time] = float(GetLane(y, Channels - 1));
    }
};

LANES_INLINE void RunMoving(const MovingChains& chains, int length)
{
    MovingRun run(chains);
    if (chains.count == 1)
        run.RunFew<1>(length);
    else if (chains.count == 2)
        run.RunFew<2>(length);
    else
        run.RunMany(length);
    run.Store((length - 1) / chains.interval);
}
#elif CHANNELS == 2
// Two sections that move, side by side. The second works some samples behind the first, whose results have
// long been there when it needs them. After the last of an odd number follows none: it gives what it gets.
struct MovingPair : MovingSection {
    static constexpr int Lag = 4;

    // `results` begins with silence for the second section; behind it the pair before has left its own.
    LANES_INLINE void Run(const MovingChains& chains, int first, int length, Vector* results)
    {
        const OxAudioFilters::Channel &left = chains.channels[0], &right = chains.channels[1];
        bool isLast = first + 2 >= chains.count;
        band = low = lastInput = keep = couple = pull = fromBand = fromLow = Vector{};
        direct = Spread(1.0, 1.0);
        int points[2] = {}, ends[2] = {0, Lag}; // of what each section is ready for
        for (int time = 0; time < length + Lag;) {
            if (time == ends[0])
                ends[0] = Prepare<0>(chains, first, time, length, points[0]);
            if (time == ends[1])
                ends[1] = Prepare<1>(chains, first + 1, time - Lag, length, points[1]) + Lag;
            for (int end = std::min(ends[0], ends[1]); time < end; time++) {
                Vector input = Vector{};
                if (time < length)
                    input = first ? results[time + 2 * Lag] : Spread(left.source[time], right.source[time]);
                Vector output = Step(Shift(input, results[time]));
                results[time + Lag] = output;
                if (isLast && time >= Lag) {
                    left.destination[time - Lag] = float(output[2]);
                    right.destination[time - Lag] = float(output[3]);
                }
            }
        }
        Store<1>(chains, first + 1, points[1]);
    }

private:
    // Makes a section ready for a sample, and tells until where that holds.
    template <int Place>
    LANES_INLINE int Prepare(const MovingChains& chains, int k, int sample, int length, int& point)
    {
        if (sample == length) {
            Store<Place>(chains, k, point);
            return length + Lag;
        }
        if (sample == 0)
            Load<Place>(chains, k);
        StartPoint<Place>(chains, k, point++);
        return std::min(point * chains.interval, length);
    }

    template <int Place>
    LANES_INLINE void StartPoint(const MovingChains& chains, int k, int point)
    {
        if (k == chains.count)
            return;
        const OxAudioFilters::MovingSection& s = chains.sections[k];
        if (double calming = s.calming[point]; calming != 1) {
            Vector factor = Spread(1.0, 1.0);
            Put<Place>(factor, calming, calming);
            Calm(s, point, factor);
        }
        Put<Place>(keep, s.keep[point], s.keep[point]);
        Put<Place>(couple, s.couple[point], s.couple[point]);
        Put<Place>(pull, s.pull[point], s.pull[point]);
        Put<Place>(direct, s.direct[point], s.direct[point]);
        Put<Place>(fromBand, s.fromBand[point], s.fromBand[point]);
        Put<Place>(fromLow, s.fromLow[point], s.fromLow[point]);
    }
    template <int Place>
    LANES_INLINE void Load(const MovingChains& chains, int k)
    {
        if (k == chains.count)
            return;
        const OxAudioFilters::MovingSection& s = chains.sections[k];
        const OxIIRState &left = chains.channels[0].states[k], &right = chains.channels[1].states[k];
        Put<Place>(band, left.history[0], right.history[0]);
        Put<Place>(low, left.history[1], right.history[1]);
        Put<Place>(lastInput, left.history[2], right.history[2]);
        Vector factor = Spread(1.0, 1.0);
        Put<Place>(factor, s.GetFirstCalming(left), s.GetFirstCalming(right));
        Calm(s, 0, factor);
    }
    template <int Place>
    LANES_INLINE void Store(const MovingChains& chains, int k, int pointCount) const
    {
        if (k == chains.count)
            return;
        constexpr int Left = 2 * Place, Right = Left + 1;
        const OxAudioFilters::MovingSection& s = chains.sections[k];
        double damping = s.damping[pointCount - 1], tangent = s.tangent[pointCount - 1];
        chains.channels[0].states[k] = {{band[Left], low[Left], lastInput[Left], damping, tangent}};
        chains.channels[1].states[k] = {{band[Right], low[Right], lastInput[Right], damping, tangent}};
    }
};

LANES_TARGET void RunMoving(const MovingChains& chains, int length)
{
    Vector results[MaxMovingLength + 3 * MovingPair::Lag];
    std::fill_n(results, MovingPair::Lag, Vector{});
    for (int k = 0; k < chains.count; k += 2)
        MovingPair().Run(chains, k, length, results);
}
#endif

LANES_TARGET void Run(const Chains& chains, int length)
{
    Pipeline pipeline(chains, length);
    int delay = chains.count - 1, time = 0;
    for (; time < delay; time++)
        pipeline.StepAtEdge(time);
    if (time < length) {
        switch (pipeline.count) {
        case 1:
            pipeline.StepInside<1>(time, length);
            break;
        case 2:
            pipeline.StepInside<2>(time, length);
            break;
        case 3:
            pipeline.StepInside<3>(time, length);
            break;
        case 4:
            pipeline.StepInside<4>(time, length);
            break;
        case 5:
            pipeline.StepInside<5>(time, length);
            break;
        default:
            pipeline.StepInside(time, length);
        }
        time = length;
    }
    for (; time < length + delay; time++)
        pipeline.StepAtEdge(time);
    pipeline.Store();
}

#undef LANES_INLINE
