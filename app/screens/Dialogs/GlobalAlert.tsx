import { BannerAlert, BannerAlertSeverity, layout, TOAST_TOP_PADDING, useTheme } from '@nembra/design-system';
import { useEffect } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useDispatch, useSelector } from 'react-redux';
import { dismissAlert } from '~/actions/alert';
import { FadeInView } from '~/component-library/components/FadeInView';
import { selectAlert } from '~/selectors/alert';
import { GlobalAlertSelectorsIDs } from './testIds';

/** The one alert above all screens. Unlike a toast, it is not replaced by later events. */
export function GlobalAlert() {
  const dispatch = useDispatch();
  const alert = useSelector(selectAlert);
  const { top } = useSafeAreaInsets();
  const { colors, shadows } = useTheme();

  useEffect(() => {
    if (!alert.isVisible || !alert.autodismiss) return;
    const timer = setTimeout(() => dispatch(dismissAlert()), alert.autodismiss);
    return () => clearTimeout(timer);
  }, [alert, dispatch]);

  if (!alert.isVisible || !alert.data) return null;
  return (
    <FadeInView
      role="alert"
      testID={GlobalAlertSelectorsIDs.CONTAINER}
      style={[
        { position: 'absolute', top: top + TOAST_TOP_PADDING, left: 16, right: 16 },
        { borderRadius: layout.radius.medium, backgroundColor: colors.background.default },
        shadows.size.md,
      ]}
    >
      <BannerAlert
        severity={alert.content === 'storage-full-alert' ? BannerAlertSeverity.Danger : BannerAlertSeverity.Info}
        description={alert.data.msg}
        onClose={() => dispatch(dismissAlert())}
      />
    </FadeInView>
  );
}
