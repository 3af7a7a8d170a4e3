export const BRAZE_BANNER_TEST_IDS = {
  CONTAINER: 'braze-banner-container',
  CARD: 'braze-banner-card',
  PRESSABLE: 'braze-banner-pressable',
  DISMISS_BUTTON: 'braze-banner-dismiss-button',
  SKELETON: 'braze-banner-skeleton',
  TITLE: 'braze-banner-title',
  BODY: 'braze-banner-body',
  IMAGE: 'braze-banner-image',
  CTA: 'braze-banner-cta',
} as const;

export const CarouselTestIds = {
  CONTAINER: 'home-carousel',
  SLIDE: (id: string) => `home-carousel-slide-${id}`,
  DISMISS: (id: string) => `home-carousel-dismiss-${id}`,
  EMPTY: 'home-carousel-empty',
} as const;
