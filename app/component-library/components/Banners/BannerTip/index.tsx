import { ImageOrSvg, type PictureSource } from '@nembra/design-system';
import { BannerBase } from '../BannerBase';
import { BannerTipLogoType, type BannerTipProps } from '../types';
import { TuzoChat, TuzoGreeting } from './Tuzo';

export { BannerTipLogoType };
export const BANNERTIP_TEST_ID = 'bannertip';
export const DEFAULT_BANNERTIP_LOGOTYPE = BannerTipLogoType.Greeting;

export const IMAGESOURCE_BY_BANNERTIPLOGOTYPE: Record<BannerTipLogoType, PictureSource> = {
  Chat: TuzoChat,
  Greeting: TuzoGreeting,
};

/** A piece of advice, from the product's mascot. */
export function BannerTip({
  logoType = DEFAULT_BANNERTIP_LOGOTYPE,
  testID = BANNERTIP_TEST_ID,
  ...props
}: BannerTipProps) {
  return (
    <BannerBase
      {...props}
      testID={testID}
      startAccessory={<ImageOrSvg src={IMAGESOURCE_BY_BANNERTIPLOGOTYPE[logoType]} width={60} height={55} />}
    />
  );
}
