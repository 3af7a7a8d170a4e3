/*
 * Shows the account and network that a confirmation uses, as a short summary that expands into
 * details. The sender and chain come from the confirmation request and are passed as one pair to
 * both views, so the two cannot disagree. The summary is for recognition by name and avatar, while
 * the details add the full address and the balances. Privacy mode masks the balances but leaves
 * the address and network readable.
 */
import {
  BadgeNetwork,
  BadgeWrapper,
  FontFamily,
  FontWeight,
  maskOf,
  SensitiveTextLength,
  Text,
  TextColor,
  TextVariant,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { areAddressesEqual, type Hex, toFormattedAddress } from '@nembra/primitives';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { useAccountNativeBalance } from '../amounts/useAccountNativeBalance';
import { useSelectedAccountMultichainBalances } from '../amounts/useSelectedAccountMultichainBalances';
import { AddressAvatar } from '../names/AddressAvatar';
import { NameAndAddress } from '../names/NameAndAddress';
import { useDisplayName } from '../names/useDisplayName';
import { useNetworkInfo } from '../names/useNetworkInfo';
import { useConfirmationRequest } from '../request/useConfirmationRequest';
import { ConfirmationRowComponentIDs } from '../testIds';
import { NetworkDisplay } from './ConfirmationNetworkRow';
import { ExpandableRow } from './ExpandableRow';
import { InfoRow } from './InfoRow';
import { ChainValueDisplay } from './ValueRow';

/**
 * One mask of fixed length serves both balances, so its width says nothing about the amount.
 */
const MASK = maskOf(SensitiveTextLength.Short);

type Account = { address: string; chainId: Hex };

export function AccountNetworkInfo() {
  const { from, chainId } = useConfirmationRequest();
  // Both values are needed to look up names and balances, so nothing is drawn until the request
  // has them.
  if (!from || !chainId) return null;
  // Formatting happens once, before the split, so the address that is copied is the same as the
  // one displayed.
  const account = { address: toFormattedAddress(from), chainId };
  return (
    <ExpandableRow
      collapsedContent={<AccountNetworkSummary {...account} />}
      expandedContent={<AccountNetworkDetails {...account} />}
      expandedContentTitle={strings('confirm.details')}
      testID={ConfirmationRowComponentIDs.ACCOUNT_NETWORK}
    />
  );
}

function AccountNetworkSummary({ address, chainId }: Account) {
  const tw = useTailwind();
  // The result serves twice: it is spread into the badge's props, and its name fills the second
  // line.
  const network = useNetworkInfo(chainId);
  const { name } = useDisplayName(address, chainId);
  // Enlarged text lifts the limit of two lines, since a long name would otherwise be cut off
  // sooner.
  const isEnlarged = useIsTextEnlarged();
  return (
    <View style={tw('min-h-18 flex-row items-center gap-4')}>
      <View>
        <BadgeWrapper badge={<BadgeNetwork {...network} />}>
          <AddressAvatar address={address} size="lg" />
        </BadgeWrapper>
      </View>
      <NameAndAddress address={address}>
        <Text fontWeight={FontWeight.Medium} numberOfLines={isEnlarged ? undefined : 2}>
          {name}
        </Text>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {network.name}
        </Text>
      </NameAndAddress>
    </View>
  );
}

function AccountNetworkDetails({ address, chainId }: Account) {
  const isHidden = useSelector(selectPrivacyMode);
  // The balance row depends on isKnown rather than on the value, so an unknown balance leaves the
  // row out instead of showing a figure.
  const { balanceWeiInHex, isKnown } = useAccountNativeBalance(chainId, address);
  // The total across networks is that of the selected account, but the request may come from
  // another one. Comparing the two addresses keeps one account's total from appearing beside
  // another account's address.
  const selected = useSelector(selectSelectedAccountGroupEvmInternalAccount);
  const { displayBalance } = useSelectedAccountMultichainBalances();
  return (
    <>
      <InfoRow label={strings('confirm.label.address')} copyText={address} valueOnNewLine>
        <Text variant={TextVariant.BodySm} fontFamily={FontFamily.Mono} selectable>
          {address}
        </Text>
      </InfoRow>
      <InfoRow label={strings('confirm.label.network')}>
        <NetworkDisplay chainId={chainId} />
      </InfoRow>
      {isKnown ? (
        <InfoRow label={strings('confirm.label.balance')}>
          {isHidden ? MASK : <ChainValueDisplay chainId={chainId} value={balanceWeiInHex} />}
        </InfoRow>
      ) : null}
      {displayBalance && areAddressesEqual(selected?.address, address) ? (
        <InfoRow label={strings('confirm.label.balance_everywhere')}>{isHidden ? MASK : displayBalance}</InfoRow>
      ) : null}
    </>
  );
}
