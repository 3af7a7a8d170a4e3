/** Shared tools for package tests: messengers, a stopped clock, sample accounts. */

export { addSampleStakingContract } from './addSampleStakingContract';
export { createWorkerSandboxes } from './createWorkerSandboxes';
export {
  createSampleAccount,
  sampleAccount,
  sampleSolanaAccount,
  sampleStellarAccount,
  secondSampleAccount,
  TEST_ENTROPY_SOURCE,
  TEST_MNEMONIC,
  thirdSampleAccount,
} from './sampleAccounts';
export { setClockAhead } from './setClockAhead';
export { stopClock, TEST_TIME } from './stopClock';
export { type FakeHandlers, TestRootMessenger, type TestRootMessengerOf } from './TestRootMessenger';
