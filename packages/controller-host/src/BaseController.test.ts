/*
 * Tests the state handling of the controller base class through a small controller with a list and
 * a nested object. Its methods cover the ways an update can end: a changed draft, a returned new
 * state, an error, and an assignment without effect. `setUp` puts the controller on the bus of a
 * root messenger, which subscribes to the state changes and calls the action as another part of
 * the program would.
 */
import { expect, it, vi } from 'vitest';
import { BaseController, type ControllerGetStateAction, type ControllerStateChangeEvent, Messenger } from './index';

type PlanState = { steps: string[]; owner: { name: string } };
type PlanMessenger = Messenger<
  'PlanController',
  ControllerGetStateAction<'PlanController', PlanState>,
  ControllerStateChangeEvent<'PlanController', PlanState>
>;

const flags = { persist: true, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: true };

class PlanController extends BaseController<'PlanController', PlanState, PlanMessenger> {
  add(step: string): void {
    this.update((state) => {
      state.steps.push(step);
    });
  }

  /**
   * Changes the draft before it throws, so the test can tell that a half-finished change is
   * discarded with the draft.
   */
  fail(): void {
    this.update((state) => {
      state.steps = [];
      throw new Error('half way');
    });
  }

  reset(): void {
    this.update(() => ({ steps: [], owner: { name: '' } }));
  }

  /**
   * Assigns an equal string: Immer then returns the same state object, and `update` stops before
   * publishing.
   */
  touch(): void {
    this.update((state) => {
      state.owner.name = `${state.owner.name}`;
    });
  }
}

function setUp() {
  const root: Messenger<
    'Root',
    ControllerGetStateAction<'PlanController', PlanState>,
    ControllerStateChangeEvent<'PlanController', PlanState>
  > = new Messenger({ namespace: 'Root' });
  const controller = new PlanController({
    name: 'PlanController',
    metadata: { steps: flags, owner: flags },
    messenger: new Messenger({ namespace: 'PlanController', parent: root }),
    state: { steps: [], owner: { name: 'Ada' } },
  });
  const onStateChange = vi.fn();
  root.subscribe('PlanController:stateChange', onStateChange);
  return { root, controller, onStateChange };
}

it('publishes each change with its patches, and keeps unchanged parts identical', () => {
  const { root, controller, onStateChange } = setUp();
  // Kept to compare by identity later: adding a step must not copy the untouched `owner`.
  const { owner } = controller.state;
  controller.add('pack');
  expect(onStateChange).toHaveBeenCalledExactlyOnceWith({ steps: ['pack'], owner: { name: 'Ada' } }, [
    { op: 'add', path: ['steps', 0], value: 'pack' },
  ]);
  expect(controller.state.owner).toBe(owner);
  expect(root.call('PlanController:getState')).toBe(controller.state);
  controller.reset();
  expect(controller.state).toEqual({ steps: [], owner: { name: '' } });
});

it('stays unchanged when an update throws or changes nothing, and cannot be changed from outside', () => {
  const { controller, onStateChange } = setUp();
  const before = controller.state;
  expect(() => controller.fail()).toThrow('half way');
  controller.touch();
  expect(controller.state).toBe(before);
  expect(onStateChange).not.toHaveBeenCalled();
  // The state is deeply frozen, so even the nested array refuses a push.
  expect(() => before.steps.push('sneak')).toThrow();
});

it('publishes nothing after it is destroyed', () => {
  const { controller, onStateChange } = setUp();
  controller.destroy();
  // The update itself still runs; nothing is heard because `destroy` removed the event's
  // subscribers, the root's included.
  controller.add('late');
  expect(onStateChange).not.toHaveBeenCalled();
});
