import { BannerAlert, BoxBackgroundColor, useTheme } from '@nembra/design-system';
import { strings } from '~/locales/i18n';

type WarningAlertProps = {
  text: string;
  dismissAlert(): void;
  onPressLearnMore?: () => void;
  /** Another alert is already at the bottom. */
  precedentAlert?: boolean;
};

/** A warning at the bottom of its parent, until the user closes it. */
export function WarningAlert({ text, dismissAlert, onPressLearnMore, precedentAlert }: WarningAlertProps) {
  const { colors } = useTheme();
  return (
    <BannerAlert
      severity="warning"
      description={text}
      actionButtonLabel={strings('networks.learn_more')}
      actionButtonOnPress={onPressLearnMore}
      actionButtonProps={{ twClassName: 'mt-2' }}
      onClose={dismissAlert}
      backgroundColor={BoxBackgroundColor.BackgroundDefault}
      style={{
        position: 'absolute',
        left: 16,
        right: 16,
        bottom: precedentAlert ? 120 : 20,
        borderRadius: 8,
        borderWidth: 1,
        borderColor: colors.warning.default,
      }}
    />
  );
}
