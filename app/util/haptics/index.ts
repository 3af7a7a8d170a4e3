export * from './gate';
export * from './moments';
export * from './players';
