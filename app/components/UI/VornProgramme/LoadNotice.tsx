import { BannerAlert, BannerAlertSeverity, Skeleton } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { VornProgrammeSelectorsIDs } from './testIds';

type LoadNoticeProps = { data: unknown; isError: boolean; isFetching: boolean; refetch(): unknown };

/**
 * Says that data could not be read, or is outdated. Until the first answer it shows a placeholder of about its height.
 */
export function LoadNotice({ data, isError, isFetching, refetch }: LoadNoticeProps) {
  if (!isError) return data === undefined ? <Skeleton height={64} /> : null;
  return (
    <BannerAlert
      severity={BannerAlertSeverity.Warning}
      description={strings(data === undefined ? 'vorn.load_failed' : 'ecosystem.old')}
      actionButtonLabel={strings('vorn.try_again')}
      actionButtonOnPress={() => refetch()}
      actionButtonProps={{ isLoading: isFetching }}
      testID={VornProgrammeSelectorsIDs.NOT_LOADED}
    />
  );
}
