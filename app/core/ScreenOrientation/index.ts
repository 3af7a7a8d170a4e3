export {
  LANDSCAPE_ALLOWED_SCREENS,
  PERPS_CHART_FULLSCREEN,
  ScreenOrientationService,
} from './ScreenOrientationService';
export { useScreenOrientation } from './useScreenOrientation';
