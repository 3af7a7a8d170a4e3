export { useComponentSize } from './useComponentSize';
export { type StyleFunction, useStyles } from './useStyles';
export { type TooltipModalParams, useTooltipModal } from './useTooltipModal';
