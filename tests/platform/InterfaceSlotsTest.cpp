/*
 * Checks that the methods of the declared interfaces have the places in their virtual tables that
 * hosts rely on. GetSlot turns a method pointer into a place, and one table of cases pairs it with
 * the expected number. Adding, removing or reordering a virtual method in the headers shifts the
 * places after it and fails here.
 */
#include "platform/vst3/Component.h"
#include "platform/vst3/Factory.h"
#include "platform/vst3/Host.h"
#include "platform/vst3/View.h"

#include <cstring>
#include <gtest/gtest.h>

using namespace Vst3;

namespace {

// Pointers to virtual functions hold 1 + the offset in the table.
template <class Function>
int GetSlot(Function function)
{
    // A method pointer can't be cast to an integer, so its first word is copied out instead.
    intptr_t offset;
    std::memcpy(&offset, &function, sizeof offset);
    // With pointers of 8 bytes, a stored 17 means offset 16 and so slot 2, that of release.
    return int(offset - 1) / int(sizeof(void*));
}

} // namespace

// Hosts call by place in the table, so the first and last place of each interface tell of any shift.
TEST(InterfaceSlots, LieWhereHostsCallThem)
{
    // FUnknown takes slots 0 to 2, so what derives from it directly begins at 3. IComponent begins
    // at 5, after IPluginBase::terminate at 4.
    const struct {
        int slot, expected;
    } cases[] = {
        {GetSlot(&FUnknown::queryInterface), 0},
        {GetSlot(&FUnknown::release), 2},
        {GetSlot(&IPluginBase::terminate), 4},
        {GetSlot(&IBStream::tell), 6},
        {GetSlot(&IPluginFactory::createInstance), 6},
        {GetSlot(&IPluginFactory2::getClassInfo2), 7},
        {GetSlot(&IPluginFactory3::setHostContext), 9},
        {GetSlot(&IComponent::getControllerClassId), 5},
        {GetSlot(&IComponent::setState), 12},
        {GetSlot(&IComponent::getState), 13},
        {GetSlot(&IAudioProcessor::setBusArrangements), 3},
        {GetSlot(&IAudioProcessor::getTailSamples), 10},
        {GetSlot(&IEditController::setComponentState), 5},
        {GetSlot(&IEditController::getParamNormalized), 14},
        {GetSlot(&IEditController::createView), 17},
        {GetSlot(&IConnectionPoint::notify), 5},
        {GetSlot(&IMidiMapping::getMidiControllerAssignment), 3},
        {GetSlot(&IHostApplication::createInstance), 4},
        {GetSlot(&IComponentHandler::restartComponent), 6},
        {GetSlot(&IParamValueQueue::addPoint), 6},
        {GetSlot(&IParameterChanges::addParameterData), 5},
        {GetSlot(&IEventList::addEvent), 5},
        {GetSlot(&IPlugView::attached), 4},
        {GetSlot(&IPlugView::checkSizeConstraint), 14},
        {GetSlot(&IPlugFrame::resizeView), 3},
        {GetSlot(&IRunLoop::unregisterTimer), 6},
        {GetSlot(&IEventHandler::onFDIsSet), 3},
        {GetSlot(&ITimerHandler::onTimer), 3},
    };
    for (const auto& [slot, expected] : cases)
        EXPECT_EQ(slot, expected) << "case " << &slot - &cases[0].slot;
}
