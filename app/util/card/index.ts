export { formatCardAmount } from './formatCardAmount';
export {
  CardActions,
  CardLinkingFailureReason,
  CardScreens,
  withCardProvider,
} from './metrics';
