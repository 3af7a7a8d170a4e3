/** User actions that have a haptic. `players.ts` defines how each of them feels. */
export const ImpactMoment = {
  QuickAmountSelection: 'quickAmountSelection',
  SliderTick: 'sliderTick',
  EdgeGestureEngage: 'edgeGestureEngage',
  PageNavigation: 'pageNavigation',
  SliderGrip: 'sliderGrip',
  TabChange: 'tabChange',
  PrimaryCTA: 'primaryCta',
  PullToRefreshEngage: 'pullToRefreshEngage',
  PullToRefresh: 'pullToRefresh',
  ChartCrosshair: 'chartCrosshair',
  FollowToggle: 'followToggle',
} as const;
/**
 * The union of the values above, such as 'sliderTick'. A new moment also needs an entry in
 * FEEL_BY_MOMENT, or that table no longer compiles.
 */
export type ImpactMoment = (typeof ImpactMoment)[keyof typeof ImpactMoment];

/** Results that have a haptic. */
export const NotificationMoment = { Success: 'success', Error: 'error', Warning: 'warning' } as const;
/**
 * These values go to the platform unchanged, so each must also be a valid HapticFeel.
 */
export type NotificationMoment = (typeof NotificationMoment)[keyof typeof NotificationMoment];

/**
 * A style is itself the feel, with no table in between.
 */
export const ImpactFeedbackStyle = { Light: 'light', Medium: 'medium', Heavy: 'heavy' } as const;
export type ImpactFeedbackStyle = (typeof ImpactFeedbackStyle)[keyof typeof ImpactFeedbackStyle];
