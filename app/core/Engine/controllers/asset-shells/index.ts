export * from './inits';
export * from './messengers';
