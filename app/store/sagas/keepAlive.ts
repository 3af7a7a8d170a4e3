import { call } from 'redux-saga/effects';
import { AppLogger } from '~/util/logger';
import type { WalletServices } from './services';

/** Runs a task, and restarts it after an error without affecting the others. */
export function* keepAlive(task: (services: WalletServices) => Generator, services: WalletServices) {
  while (true) {
    try {
      yield call(task, services);
      return;
    } catch (error) {
      AppLogger.error(error, `${task.name} failed and begins anew`);
    }
  }
}
