export * from './ApprovalController';
export * from './types';
