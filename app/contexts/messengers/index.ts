export * from './RouteWithMessenger';
export * from './UIMessengerProvider';
export * from './withMessenger';
