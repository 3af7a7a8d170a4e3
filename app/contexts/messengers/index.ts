export {
  createRouteMessenger,
  getRouteMessengerNamespace,
  RouteMessengerContext,
  RouteWithMessenger,
  type RouteWithMessengerProps,
  useMessenger,
  useRouteMessenger,
} from './RouteWithMessenger';
export { UIMessengerContext, UIMessengerProvider, useUIMessenger } from './UIMessengerProvider';
export { withMessenger } from './withMessenger';
