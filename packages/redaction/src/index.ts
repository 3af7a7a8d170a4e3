export * from './redactSecrets';
