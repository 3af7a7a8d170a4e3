import { BannerAlert, BannerAlertSeverity } from '@nembra/design-system';

type BannerProps = {
  title: string;
  description: string;
  /** Usually retries what has failed. */
  onConfirm?: () => void;
  confirmButtonLabel?: string;
  testID?: string;
};

/** Shows that something could not be loaded or done, with a button to try again. */
export function RewardsErrorBanner({ title, description, onConfirm, confirmButtonLabel, testID }: BannerProps) {
  return (
    <BannerAlert
      severity={BannerAlertSeverity.Danger}
      title={title}
      description={description}
      actionButtonLabel={confirmButtonLabel}
      actionButtonOnPress={onConfirm}
      testID={testID}
    />
  );
}

/** Shows that there is no data yet, or what the user can do next. */
export function RewardsInfoBanner({
  title,
  description,
  onConfirm,
  confirmButtonLabel,
  onDismiss,
  testID,
}: BannerProps & { onDismiss?: () => void }) {
  return (
    <BannerAlert
      severity={BannerAlertSeverity.Neutral}
      title={title}
      description={description}
      actionButtonLabel={confirmButtonLabel}
      actionButtonOnPress={onConfirm}
      onClose={onDismiss}
      testID={testID}
    />
  );
}
