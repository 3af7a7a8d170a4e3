/*
 * Checks through the messenger that the log keeps 500 entries: of 502 added ones, 1 and 2 are
 * dropped and 3 to 502 stay in order. `clear` is then called on the controller itself and empties
 * the log.
 */
import { TestRootMessenger } from '@nembra/test-kit';
import { expect, it } from 'vitest';
import { LoggingController, type LoggingControllerActions, type LoggingControllerEvents } from './index';

it('keeps the newest entries in order', () => {
  const root = new TestRootMessenger<LoggingControllerActions, LoggingControllerEvents>();
  const controller = new LoggingController({ messenger: root.createChild('LoggingController') });
  for (let count = 1; count <= 502; count++) root.call('LoggingController:add', { type: 'signature', data: count });
  const kept = Object.values(controller.state.logs).map(({ log }) => log.data);
  expect(kept).toEqual(Array.from({ length: 500 }, (_, index) => index + 3));
  controller.clear();
  expect(controller.state.logs).toEqual({});
});
