import { compileAllContracts } from './contracts';
import { buildAllLendingStates } from './lending/readLendingState';

/** Makes all that chains need and that takes seconds, so that no request has to wait for it. */
export async function fillCaches(): Promise<void> {
  await compileAllContracts();
  await buildAllLendingStates();
}
