import { Skeleton, Text, TextButton, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { openInBrowser } from '~/util/navigation/openInBrowser';
import type { LegalDocumentLink } from '../../util/legalDocuments';

type LegalDocumentsProps = { documents: readonly LegalDocumentLink[]; isLoading?: boolean; onRetry?(): void };

/** Shows the documents that the user accepts by continuing. Without them nobody can continue. */
export function LegalDocuments({ documents, isLoading, onRetry }: LegalDocumentsProps) {
  const tw = useTailwind();
  if (documents.length === 0 && isLoading) return <Skeleton height={48} />;
  if (documents.length === 0) {
    return (
      <View style={tw('gap-1')}>
        <Text color={TextColor.TextAlternative}>{strings('card.card_onboarding.legal.failed')}</Text>
        <View style={tw('flex-row')}>
          <TextButton onPress={onRetry}>{strings('card.card_onboarding.retry')}</TextButton>
        </View>
      </View>
    );
  }
  return (
    <View style={tw('gap-1')}>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {strings('card.card_onboarding.legal.accept')}
      </Text>
      {documents.map(({ id, title, url }) => (
        <View key={id} style={tw('flex-row')}>
          <TextButton onPress={() => openInBrowser(url)}>{title}</TextButton>
        </View>
      ))}
    </View>
  );
}
