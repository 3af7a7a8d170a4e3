import { afterEach, expect, it } from 'vitest';
import { ReduxService } from '~/core/redux/ReduxService';
import type { AppStore } from '~/store/types';
import { EngineHolder } from './holder';
import type { RunningEngine } from './types';

afterEach(() => EngineHolder.hold(undefined));

it('throws the error that callers recognise while no Engine runs', () => {
  expect(() => EngineHolder.context).toThrow(new Error('Engine does not exist'));
  expect(() => ReduxService.store).toThrow('Redux store does not exist!');
  expect(() => {
    ReduxService.store = {} as AppStore;
  }).toThrow('Redux store is not a valid store!');
});

it('returns the Engine that runs now', () => {
  const context = {} as RunningEngine['context'];
  EngineHolder.hold({ context } as RunningEngine);
  expect(EngineHolder.context).toBe(context);
});
