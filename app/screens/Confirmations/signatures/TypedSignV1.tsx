import type { TypedDataField } from '@nembra/signature-controller';
import { View } from 'react-native';
import { AccountNetworkInfo } from '../rows/AccountNetworkInfo';
import { InfoRow } from '../rows/InfoRow';
import { RequestOriginRow } from '../rows/RequestOriginRow';
import { ConfirmationInfoComponentIDs } from '../testIds';
import { SignedMessageSection } from './SignedMessageSection';
import { toVisibleText } from './toVisibleText';

export function TypedSignV1({ fields }: { fields: TypedDataField[] }) {
  return (
    <View testID={ConfirmationInfoComponentIDs.SIGN_TYPED_DATA_V1}>
      <AccountNetworkInfo />
      <RequestOriginRow />
      <TypedDataV1Message fields={fields} />
    </View>
  );
}

function TypedDataV1Message({ fields }: { fields: TypedDataField[] }) {
  // The position is the key, because two fields may have the same name.
  const rows = fields.map((field, position) => ({ ...field, position }));
  return (
    <SignedMessageSection copyText={JSON.stringify(fields)}>
      {rows.map(({ name, value, position }) => (
        <InfoRow key={position} label={toVisibleText(name)} valueOnNewLine>
          {toVisibleText(typeof value === 'string' ? value : JSON.stringify(value))}
        </InfoRow>
      ))}
    </SignedMessageSection>
  );
}
