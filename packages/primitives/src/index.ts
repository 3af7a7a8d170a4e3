export * from './accounts';
export * from './approvals';
export * from './caip';
export * from './hex';
export type * from './json';
export * from './jsonRpcErrors';
export * from './networks';
export * from './scopes';
