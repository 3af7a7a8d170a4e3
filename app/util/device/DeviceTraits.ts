import { Dimensions, Platform } from 'react-native';

const SMALL_BELOW_HEIGHT = 600;
const MEDIUM_BELOW_HEIGHT = 736;

/** The device as it is now: a window can be turned, split or folded. */
export const DeviceTraits = {
  isIos: () => Platform.OS === 'ios',
  isAndroid: () => Platform.OS === 'android',
  isSmallDevice: () => Dimensions.get('window').height < SMALL_BELOW_HEIGHT,
  isMediumDevice: () => Dimensions.get('window').height < MEDIUM_BELOW_HEIGHT,
  getDeviceWidth: () => Dimensions.get('window').width,
};

/** `animationHeight` is the height for a picture on a screen that also has text and buttons. */
export function getScreenDimensions() {
  const { width, height } = Dimensions.get('window');
  const share = DeviceTraits.isSmallDevice() || DeviceTraits.isMediumDevice() ? 0.4 : 0.5;
  return { screenWidth: width, screenHeight: height, animationHeight: height * share };
}
