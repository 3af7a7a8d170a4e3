import { FontWeight, Text, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { isDappOrigin, isUnverifiableOrigin } from '~/util/origins';
import { AlertRow } from '../alerts/AlertRow';
import { useAlerts } from '../alerts/AlertsContext';
import { RowAlertKey } from '../alerts/types';
import { useTitle } from '../info/useTitle';
import { describeOrigin } from '../names/describeOrigin';
import { hasOriginTag, OriginTag } from '../names/OriginTag';
import { useConfirmationRequest } from '../request/useConfirmationRequest';
import { useIsExternalAppRequest } from '../request/useIsExternalAppRequest';
import { ConfirmationRowComponentIDs } from '../testIds';

/** The requesting site or app. Hidden if the title already names it and there is nothing to add. */
export function RequestOriginRow() {
  const { origin } = useConfirmationRequest();
  const isExternal = useIsExternalAppRequest();
  const isInTitle = useTitle().subTitle !== undefined;
  const hasAlert = useAlerts().fieldAlerts.some(({ field }) => field === RowAlertKey.RequestFrom);
  if (!origin || !isDappOrigin(origin)) return null;
  const isUnverified = isExternal || isUnverifiableOrigin(origin);
  if (isInTitle && !hasAlert && !hasOriginTag(origin, isUnverified)) return null;
  return (
    <AlertRow
      field={RowAlertKey.RequestFrom}
      label={strings('confirm.label.request_from')}
      testID={ConfirmationRowComponentIDs.ORIGIN}
    >
      <OriginUrlText origin={origin} isUnverified={isUnverified} />
    </AlertRow>
  );
}

/** A host name is never cut, because its end tells who owns it. */
function OriginUrlText({ origin, isUnverified }: { origin: string; isUnverified: boolean }) {
  const tw = useTailwind();
  return (
    <View style={tw('shrink items-end gap-1')}>
      <Text fontWeight={FontWeight.Medium} twClassName="text-right" style={{ maxWidth: '100%' }}>
        {describeOrigin(origin)}
      </Text>
      <OriginTag origin={origin} isUnverified={isUnverified} twClassName="self-end" />
    </View>
  );
}
