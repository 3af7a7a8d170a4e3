import { FontFamily, Icon, IconColor, type IconName, Text, TextVariant, useTailwind } from '@nembra/design-system';
import { decodeMessage, type PersonalSignatureRequest } from '@nembra/signature-controller';
import { View } from 'react-native';
import { strings, type TextKey } from '~/locales/i18n';
import { useAlerts } from '../alerts/AlertsContext';
import { AccountNetworkInfo } from '../rows/AccountNetworkInfo';
import { RequestOriginRow } from '../rows/RequestOriginRow';
import { SimulationWarning } from '../simulation/SimulationDetailsLayout';
import { ConfirmationInfoComponentIDs } from '../testIds';
import { DetailedSIWEMessage } from './DetailedSIWEMessage';
import { LongText } from './LongText';
import { SignedMessageSection } from './SignedMessageSection';
import { toVisibleText } from './toVisibleText';

export function PersonalSign({ request }: { request: PersonalSignatureRequest }) {
  const { hasDangerAlerts } = useAlerts();
  return (
    <View testID={ConfirmationInfoComponentIDs.PERSONAL_SIGN}>
      {/* Beside a danger alert, these reassuring facts would mislead. */}
      {request.messageParams.siwe && !hasDangerAlerts ? <SignInFacts /> : null}
      <AccountNetworkInfo />
      <RequestOriginRow />
      <Message request={request} />
    </View>
  );
}

function Message({ request: { chainId, messageParams } }: { request: PersonalSignatureRequest }) {
  const { data, from, siwe } = messageParams;
  const text = decodeMessage(data);
  if (text === undefined) {
    return (
      <>
        <SimulationWarning text={strings('confirm.unreadable_message')} />
        <SignedMessageSection copyText={data}>
          <LongText variant={TextVariant.BodySm} fontFamily={FontFamily.Mono}>
            {data}
          </LongText>
        </SignedMessageSection>
      </>
    );
  }
  return (
    <SignedMessageSection copyText={text}>
      {siwe ? (
        <DetailedSIWEMessage siwe={siwe} signer={from} chainId={chainId} />
      ) : (
        <LongText>{toVisibleText(text)}</LongText>
      )}
    </SignedMessageSection>
  );
}

const FACTS: [IconName, TextKey][] = [
  ['Eye', 'confirm.siwe.can_see'],
  ['Lock', 'confirm.siwe.cannot_move'],
  ['Coin', 'confirm.siwe.costs_nothing'],
];

function SignInFacts() {
  const tw = useTailwind();
  return (
    <View style={tw('gap-3 pb-4')}>
      {FACTS.map(([icon, key]) => (
        <View key={key} style={tw('flex-row items-center gap-3')}>
          <Icon name={icon} color={IconColor.IconAlternative} />
          <Text twClassName="flex-1">{strings(key)}</Text>
        </View>
      ))}
    </View>
  );
}
