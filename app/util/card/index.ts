export { formatCardAmount } from './formatCardAmount';
export { isLinkFlowOrigin, type LinkFlowOrigin } from './linkFlowOrigin';
export {
  CardActions,
  CardEntryPoint,
  CardLinkingFailureReason,
  CardScreens,
  withCardProvider,
} from './metrics';
