/**
 * Test ids by which tests find the loader's two views.
 */
export const TuzoLoaderSelectorsIDs = {
  CONTAINER: 'tuzo-loader-container',
  ANIMATION_WRAPPER: 'tuzo-loader-animation-wrapper',
} as const;
