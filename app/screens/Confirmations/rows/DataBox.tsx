import { FontFamily, Text, TextVariant, useTailwind } from '@nembra/design-system';
import { ScrollView } from 'react-native';
import { strings } from '~/locales/i18n';
import { InfoRow } from './InfoRow';

export function DataBox({ data }: { data?: string }) {
  const tw = useTailwind();
  if (!data || data === '0x') return null;
  return (
    <InfoRow label={strings('confirm.label.data')} copyText={data} valueOnNewLine>
      <ScrollView
        nestedScrollEnabled
        style={[tw('rounded-xl bg-muted'), { maxHeight: 200 }]}
        contentContainerStyle={tw('p-4')}
      >
        <Text variant={TextVariant.BodyXs} fontFamily={FontFamily.Mono} selectable>
          {data}
        </Text>
      </ScrollView>
    </InfoRow>
  );
}
