export { useComponentSize } from './useComponentSize';
export { useScrubGesture } from './useScrubGesture';
export { type StyleFunction, useStyles } from './useStyles';
export { type TooltipModalParams, useTooltipModal } from './useTooltipModal';
