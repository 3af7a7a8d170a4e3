import { type ActivityItem, findTrades, getLocalGroup, isUnlimitedApprovalAmount } from '@nembra/activity-formatting';
import { Box, Button, Text, TextColor, TextVariant } from '@nembra/design-system';
import {
  buildEvmCaip19AssetId,
  formatTokenQuantity,
  fromTokenMinimalUnitString,
  ORIGIN_NEMBRA,
} from '@nembra/primitives';
import { TransactionType } from '@nembra/transaction-controller';
import { useQuery } from '@tanstack/react-query';
import { useSelector } from 'react-redux';
import { locale, strings } from '~/locales/i18n';
import { selectAssetsInfo } from '~/selectors/assets/assetsState';
import { selectBridgeHistory } from '~/selectors/bridge';
import { selectTransactions } from '~/selectors/transactionController';
import { isDappOrigin } from '~/util/origins';
import { addTransaction } from '~/util/transaction-controller';
import { shortenAddress } from '../source/useAddressNames';
import { TransactionDetailsSelectorIDs } from '../testIds';
import { type GivenAllowance, listAllowances, readAllowance } from './openAllowances';

const TRADE_APPROVALS: readonly (TransactionType | undefined)[] = [
  TransactionType.bridgeApproval,
  TransactionType.swapApproval,
];

/** Unused allowances that a finished payment, trade or batch of a site has given, and that could still be used. */
export function OpenAllowances({ item }: { item: ActivityItem }) {
  const { id: paidId } = getLocalGroup(item)?.primaryTransaction ?? {};
  const approvalIds = findTrades(useSelector(selectBridgeHistory), item).map(({ approvalTxId }) => approvalTxId);
  const steps = useSelector(selectTransactions).filter(({ id, nestedTransactions, origin, paysFor, type }) => {
    // An interrupted trade consists only of its approval, and a site can hide one behind a payment.
    const isOwn = id === paidId && (TRADE_APPROVALS.includes(type) || (nestedTransactions && isDappOrigin(origin)));
    return (paysFor !== undefined && paysFor === paidId) || isOwn || approvalIds.includes(id);
  });
  if (item.status === 'pending') return null;
  return listAllowances(steps).map((given) => <OpenAllowance key={given.query.to + given.query.data} given={given} />);
}

function OpenAllowance({ given }: { given: GivenAllowance }) {
  const { chainId, networkClientId, owner, query, revocation, token } = given;
  const { decimals, symbol = shortenAddress(token) } =
    useSelector(selectAssetsInfo)[buildEvmCaip19AssetId(token, chainId)] ?? {};
  const { data: left = '0', refetch } = useQuery({
    queryKey: ['Activity:readAllowance', chainId, query.to, query.data],
    queryFn: () => readAllowance(given),
    staleTime: 0,
  });
  if (left === '0') return null;
  const takeBack = async () => {
    const { result } = await addTransaction(
      { from: owner, ...revocation, value: '0x0' },
      { networkClientId, origin: ORIGIN_NEMBRA, type: TransactionType.tokenMethodApprove },
    );
    await result.catch(() => undefined);
    await refetch();
  };
  const known = decimals === undefined ? '' : formatTokenQuantity(fromTokenMinimalUnitString(left, decimals), locale);
  const amount = isUnlimitedApprovalAmount(left, decimals) ? strings('confirm.unlimited') : known;
  return (
    <Box twClassName="items-start gap-2 py-3" testID={TransactionDetailsSelectorIDs.OPEN_ALLOWANCE}>
      <Text variant={TextVariant.HeadingSm}>
        {strings('activity_details.open_allowance.title', { amount: `${amount} ${symbol}`.trim() })}
      </Text>
      <Text color={TextColor.TextAlternative}>{strings('activity_details.open_allowance.text')}</Text>
      <Button variant="secondary" size="sm" onPress={() => void takeBack()}>
        {strings('activity_details.open_allowance.take_back')}
      </Button>
    </Box>
  );
}
