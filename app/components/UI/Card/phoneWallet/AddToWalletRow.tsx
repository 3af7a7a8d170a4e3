import { type CardDetails, CardStatus } from '@nembra/card-controller';
import { ToastSeverity, toast } from '@nembra/design-system';
import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { phoneWallet } from '~/platform/phone-wallet';
import { selectCardActiveProviderId, selectCardHomeData, selectCardUserLocation } from '~/selectors/cardController';
import { ManageCardListItem } from '../home/ManageCardListItem';
import { buildCardholderName, buildProvisioningUserAddress } from './cardholder';
import {
  createPushProvisioningService,
  ProvisioningErrorCode,
  type PushProvisioningService,
} from './PushProvisioningService';
import { usePushProvisioning } from './usePushProvisioning';

/** Adds the card to the phone's wallet. Shown only if the issuer, the card and the phone support it. */
export function AddToWalletRow() {
  const location = useSelector(selectCardUserLocation);
  const home = useSelector(selectCardHomeData);
  const service = useMemo(() => createPushProvisioningService(location), [location]);
  const { card, account } = home ?? {};
  const isEligible = service !== null && card?.status === CardStatus.ACTIVE && account?.provisioningEligible === true;
  const isOffered = useQuery({
    queryKey: ['card', 'phone-wallet', card?.lastFour],
    queryFn: async () => (await phoneWallet.isAvailable()) && !(await phoneWallet.hasCard(card?.lastFour ?? '')),
    enabled: isEligible,
    staleTime: 0,
  });
  if (!isEligible || !isOffered.data) return null;
  return <Row card={card} service={service} onAdded={() => void isOffered.refetch()} />;
}

type RowProps = { card: CardDetails; service: PushProvisioningService; onAdded(): void };

function Row({ card, service, onAdded }: RowProps) {
  const providerId = useSelector(selectCardActiveProviderId);
  const { status, error, initiateProvisioning } = usePushProvisioning({
    service,
    cardDetails: card,
    providerId,
    async getUserAddress() {
      const user = await EngineHolder.context.CardController.getUser();
      return buildProvisioningUserAddress(user, buildCardholderName(user, card.holderName || undefined));
    },
    onSuccess() {
      toast({ title: strings('card.push_provisioning.added'), severity: ToastSeverity.Success });
      onAdded();
    },
  });
  // A library's own error text is meant for error reports.
  const problem =
    error?.code === ProvisioningErrorCode.UNKNOWN_ERROR
      ? strings('card.push_provisioning.error_unknown')
      : error?.message;
  const isBusy = status === 'checking_eligibility' || status === 'provisioning';
  return (
    <ManageCardListItem
      icon="Wallet"
      title={strings('card.push_provisioning.add')}
      description={isBusy ? strings('card.push_provisioning.adding') : problem}
      onPress={isBusy ? undefined : () => void initiateProvisioning()}
      testID="card-add-to-wallet"
    />
  );
}
