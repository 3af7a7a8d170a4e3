import { BannerAlert, ButtonIcon, ButtonIconSize, useControlWords } from '@nembra/design-system';
import {
  type PredictFeedBanner as Banner,
  type PredictFeedBannerPosition,
  PredictFeedBannerSchema,
  parse,
  unwrapRemoteFeatureFlag,
} from '@nembra/predict-controller';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { createSelector } from 'reselect';
import { BuildConstants } from '~/constants/BuildConstants';
import { handleDeeplink, isAllowedPredictDeeplink } from '~/core/DeeplinkManager';
import { strings } from '~/locales/i18n';
import { selectRemoteFeatureFlags } from '~/util/remoteFeatureFlag';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';

export const PredictFeedBannerSelectorsIDs = {
  BANNER: 'predict-feed-banner',
  CLOSE_BUTTON: 'predict-feed-banner-close-button',
} as const;

/** Stored by banner id, so that a new banner appears after an older one was dismissed. */
export const getPredictFeedBannerDismissalKey = ({ id }: Pick<Banner, 'id'>) => `predictFeedBannerDismissed:${id}`;

const selectBanner = createSelector([selectRemoteFeatureFlags], ({ predictFeedBanner }) => {
  const banner = parse<Banner | null>(PredictFeedBannerSchema, unwrapRemoteFeatureFlag(predictFeedBanner), null);
  return banner?.enabled ? banner : undefined;
});

/** A banner from a remote flag, shown if this is its position. */
export function PredictFeedBanner({ position }: { position: PredictFeedBannerPosition }) {
  const banner = useSelector(selectBanner);
  return banner?.position === position ? <ShownBanner key={banner.id} banner={banner} /> : null;
}

function ShownBanner({ banner }: { banner: Banner }) {
  const words = useControlWords();
  const key = getPredictFeedBannerDismissalKey(banner);
  const [isClosed, setClosed] = useState(() => KeyValueStorage.getItemSync(key) === StorageKeyNames.TRUE);
  const { title, description, severity, link, linkLabel } = banner;
  // A remote flag must not lead users out of the feature.
  const target = isAllowedPredictDeeplink(link) ? link : undefined;
  const close = () => {
    KeyValueStorage.setItemSync(key, StorageKeyNames.TRUE);
    setClosed(true);
  };
  if (isClosed) return null;
  return (
    <BannerAlert
      severity={severity}
      title={title}
      description={description}
      {...(target && {
        actionButtonLabel: linkLabel ?? strings('predict.home.banner_open'),
        actionButtonOnPress: () => handleDeeplink(target, BuildConstants.DEEPLINKS.ORIGIN_CAROUSEL),
      })}
      endAccessory={
        <ButtonIcon
          iconName="Close"
          size={ButtonIconSize.Sm}
          accessibilityLabel={words.close}
          onPress={close}
          testID={PredictFeedBannerSelectorsIDs.CLOSE_BUTTON}
        />
      }
      twClassName="mb-6"
      testID={PredictFeedBannerSelectorsIDs.BANNER}
    />
  );
}
