import { CardProviderIds, DEFAULT_CARD_PROVIDER_ID } from '@nembra/card-controller';
import { ListItem, Skeleton } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useSelector } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { createWebviewNavDetails } from '~/screens/WebPage';
import { selectCardActiveProviderId, selectCardHomeData, selectCardUserLocation } from '~/selectors/cardController';
import { useRegistrationSettings } from '../hooks/useRegistrationSettings';
import { getCardTermsAndConditionsUrl, getCardUsDisclosureUrls, toOpenableUrl } from '../util/issuerLinks';
import { getPermanentLegalDocuments, getRegionByCode, type LegalDocumentLink } from '../util/legalDocuments';

/** Shows the terms between the user and the card's issuer. */
export function LegalSheet() {
  const { goBack, navigate } = useNavigation<NavigationReference & { goBack(): void }>();
  const providerId = useSelector(selectCardActiveProviderId) ?? DEFAULT_CARD_PROVIDER_ID;
  const location = useSelector(selectCardUserLocation);
  const { card, account } = useSelector(selectCardHomeData) ?? {};
  const isBaanx = providerId === CardProviderIds.Baanx;
  const settings = useRegistrationSettings({ isWanted: isBaanx });
  const { data: regions, isPending } = useQuery({
    queryKey: ['card', 'dashboard', 'supportedRegions', providerId],
    queryFn: async () => EngineHolder.context.CardController.getSupportedRegions(providerId),
  });
  const region = getRegionByCode(regions, card?.regionCode ?? account?.countryOfResidence);
  const known = getPermanentLegalDocuments(region);
  const us = getCardUsDisclosureUrls(settings);
  const own: LegalDocumentLink[] =
    isBaanx && location === 'us'
      ? [
          { id: 'terms', title: strings('card.legal.terms'), url: us.crbTermsUrl },
          { id: 'e-sign', title: strings('card.legal.e_sign'), url: us.eSignConsentDisclosureUSUrl },
          { id: 'account-opening', title: strings('card.legal.account_opening'), url: us.crbAccountOpeningUrl },
          { id: 'privacy', title: strings('card.legal.privacy'), url: us.crbNoticeOfPrivacyUrl },
        ]
      : [{ id: 'terms', title: strings('card.legal.terms'), url: getCardTermsAndConditionsUrl(settings, location) }];
  const documents = (known.length > 0 ? known : own).flatMap(({ url, ...document }) => {
    const address = toOpenableUrl(url);
    return address ? [{ ...document, url: address }] : [];
  });
  return (
    <TitledSheet title={strings('card.rows.legal')} goBack={goBack}>
      {isPending ? (
        <Skeleton height={40} />
      ) : (
        documents.map(({ id, title, url }) => (
          <ListItem
            key={id}
            variant="one-line"
            title={title}
            onPress={() => navigate(...createWebviewNavDetails({ url, title }))}
            testID={`card-document-${id}`}
          />
        ))
      )}
    </TitledSheet>
  );
}
