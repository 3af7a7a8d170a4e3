import { compileAllContracts } from './contracts';
import { buildAllLendingStates } from './lending/readLendingState';

/** Prepares all slow parts of the chains in advance, so that no request waits for them. */
export async function fillCaches(): Promise<void> {
  await compileAllContracts();
  await buildAllLendingStates();
}
