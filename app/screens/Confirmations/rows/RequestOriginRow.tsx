import { FontWeight, Tag, TagSeverity, Text, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { isDappOrigin, isUnverifiableOrigin } from '~/util/origins';
import { AlertRow } from '../alerts/AlertRow';
import { RowAlertKey } from '../alerts/types';
import { describeOrigin } from '../names/describeOrigin';
import { useConfirmationRequest } from '../request/useConfirmationRequest';
import { useIsExternalAppRequest } from '../request/useIsExternalAppRequest';
import { ConfirmationRowComponentIDs } from '../testIds';

/** Who asks, when it is not the wallet. */
export function RequestOriginRow() {
  const { origin } = useConfirmationRequest();
  const isExternal = useIsExternalAppRequest();
  if (!origin || !isDappOrigin(origin)) return null;
  return (
    <AlertRow
      field={RowAlertKey.RequestFrom}
      label={strings('confirm.label.request_from')}
      testID={ConfirmationRowComponentIDs.ORIGIN}
    >
      <OriginUrlText origin={origin} isUnverified={isExternal || isUnverifiableOrigin(origin)} />
    </AlertRow>
  );
}

/** A host is never cut: its end is what tells whose it is. */
function OriginUrlText({ origin, isUnverified }: { origin: string; isUnverified: boolean }) {
  const tw = useTailwind();
  const isInsecure = origin.startsWith('http://');
  return (
    <View style={tw('shrink items-end gap-1')}>
      <Text fontWeight={FontWeight.Medium} twClassName="text-right" style={{ maxWidth: '100%' }}>
        {describeOrigin(origin)}
      </Text>
      {isInsecure || isUnverified ? (
        <Tag
          severity={isInsecure ? TagSeverity.Danger : TagSeverity.Warning}
          startIconName="Warning"
          twClassName="self-end"
        >
          {strings(isInsecure ? 'confirm.origin.insecure' : 'confirm.origin.unverified')}
        </Tag>
      ) : null}
    </View>
  );
}
