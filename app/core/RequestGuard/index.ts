export { type GuardedAnswer, guardQuestion, RequestGuard, type RequestGuardOptions } from './RequestGuard';
