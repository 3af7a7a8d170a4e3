/*
 * Shows the legal documents for the applicant's country and, once the box is ticked, records the
 * consent with the issuer. Submitting looks up or creates a consent set, links it to the
 * application, forgets the stored progress and only then moves to the completion screen.
 */
import { type CardRegistrationSettings, mapCountryToLocation } from '@nembra/card-controller';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { Checkbox } from '~/component-library/components/Form/Checkbox';
import { forgetOnboardingProgress, getCardSDK } from '~/core/Card';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { selectOnboardingCountry, selectOnboardingId } from '~/selectors/card';
import { registrationSettingsOptions } from '../../hooks/useRegistrationSettings';
import { getCardTermsAndConditionsUrl, getCardUsDisclosureUrls } from '../../util/issuerLinks';
import type { LegalDocumentLink } from '../../util/legalDocuments';
import { useOnboardingNavigation } from '../hooks/useOnboardingNavigation';
import { APPLICATION_UNKNOWN, getErrorMessage, isIssuerSaying } from '../rules/issuerErrors';
import { CardOnboardingSelectors as ids } from '../testIds';
import { LegalDocuments } from './LegalDocuments';
import { OnboardingStep } from './OnboardingStep';

/** The last step: the applicant agrees to the issuer's terms. */
export function Consent() {
  const navigation = useOnboardingNavigation();
  const onboardingId = useSelector(selectOnboardingId);
  const country = useSelector(selectOnboardingCountry);
  const settings = useQuery(registrationSettingsOptions());
  const [isAgreed, setIsAgreed] = useState(false);
  const [isSending, setIsSending] = useState(false);
  const [error, setError] = useState<string>();

  const submit = async () => {
    if (!onboardingId || !isAgreed || isSending) return;
    setIsSending(true);
    setError(undefined);
    try {
      const sdk = getCardSDK();
      // If the answer to an earlier consent was lost, the existing consent is used.
      const known = await sdk.getConsentSetByOnboardingId(onboardingId);
      const { consentSetId } = known ?? (await sdk.createOnboardingConsent({ onboardingId }));
      // Each request is skipped if an earlier attempt got that far. If the creation succeeded but
      // the link failed, known has no userId and only the link is repeated; if both went through,
      // neither is sent again. The onboardingId itself serves as the userId.
      if (!known?.userId) await sdk.linkUserToConsent(consentSetId, { userId: onboardingId });
      // Comes after the link, because a retry needs the stored onboardingId to find the consent
      // set again.
      await forgetOnboardingProgress();
      navigation.startAt(RouteNames.CARD.ONBOARDING.COMPLETE);
    } catch (failure) {
      // An unknown application cannot be continued, so onboarding starts over. Other failures keep
      // the user here with a message and the box still ticked, ready to try again.
      if (isIssuerSaying(failure, APPLICATION_UNKNOWN)) await navigation.startOver();
      else setError(getErrorMessage(failure));
    } finally {
      // Runs after success and failure alike, so a failed attempt can be repeated; submit ignores
      // calls while isSending is set.
      setIsSending(false);
    }
  };

  return (
    <OnboardingStep
      step={6}
      onBack={navigation.goBack}
      title={strings('card.card_onboarding.consent.title')}
      error={error}
      action={{
        label: strings('card.card_onboarding.consent.finish'),
        onPress: () => void submit(),
        isDisabled: !isAgreed,
        isLoading: isSending,
      }}
    >
      <LegalDocuments
        documents={listDocuments(settings.data, country)}
        isLoading={settings.isFetching}
        onRetry={() => void settings.refetch()}
      />
      <Checkbox
        testID={ids.CONSENT}
        isChecked={isAgreed}
        label={strings('card.card_onboarding.consent.agree')}
        onPress={() => setIsAgreed(!isAgreed)}
      />
    </OnboardingStep>
  );
}

/**
 * Picks the links by country. For 'US' there are up to four, and one whose url is empty is left
 * out. Any other country, and null as well, gets the single terms link for the location that
 * mapCountryToLocation returns.
 */
function listDocuments(settings: CardRegistrationSettings | undefined, country: string | null): LegalDocumentLink[] {
  const terms = strings('card.card_onboarding.consent.terms');
  if (country !== 'US') {
    return [{ id: 'terms', title: terms, url: getCardTermsAndConditionsUrl(settings, mapCountryToLocation(country)) }];
  }
  const us = getCardUsDisclosureUrls(settings);
  return [
    { id: 'esign', title: strings('card.card_onboarding.consent.esign'), url: us.eSignConsentDisclosureUSUrl },
    { id: 'terms', title: terms, url: us.crbTermsUrl },
    { id: 'account', title: strings('card.card_onboarding.consent.account_opening'), url: us.crbAccountOpeningUrl },
    { id: 'privacy', title: strings('card.card_onboarding.consent.privacy'), url: us.crbNoticeOfPrivacyUrl },
  ].filter(({ url }) => url);
}
