export * from './redactSecrets';
export * from './redactWhereabouts';
