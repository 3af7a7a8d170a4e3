export { useComponentSize } from './useComponentSize';
export { useScrubGesture } from './useScrubGesture';
export { useStyles } from './useStyles';
export { type TooltipModalParams, useTooltipModal } from './useTooltipModal';
