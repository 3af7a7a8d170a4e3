export { guardQuestion, RequestGuard, type RequestGuardOptions } from './RequestGuard';
