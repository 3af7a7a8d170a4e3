export { getCardDeclineReasonLabel, parseDeclineAttempt } from './declineReason';
export { formatCardAmount } from './formatCardAmount';
export {
  CardActions,
  CardLinkingFailureReason,
  CardScreens,
  withCardProvider,
} from './metrics';
