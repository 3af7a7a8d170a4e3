import { type ActivityItem, getActivityFromTo } from '@nembra/activity-formatting';
import type { ComponentType } from 'react';
import { openTable } from '~/util/tables';
import { useWholeApproval } from '../source/useWholeApproval';
import { TradeDetails } from '../trades/TradeDetails';
import { ActivityDetailsStandardTemplate as Standard } from './ActivityDetailsStandardTemplate';
import { FundsDetails } from './FundsDetails';
import { ActivityDetailsAmountHeader, ActivityDetailsApprovalTokenSection } from './heroes';

type TemplateProps = { item: ActivityItem };

const templates = openTable('activity', 'details', {
  send: () => SendDetails,
  receive: () => SendDetails,
  approveSpendingCap: () => ApprovalDetails,
  increaseSpendingCap: () => ApprovalDetails,
  revokeSpendingCap: () => ApprovalDetails,
  nftMint: () => NftDetails,
  nftBuy: () => NftDetails,
  nftSell: () => NftDetails,
  stake: () => DepositDetails,
  unstake: () => DepositDetails,
  stakingClaim: () => DepositDetails,
  stakingVote: () => DepositDetails,
  swap: () => TradeDetails,
  bridge: () => TradeDetails,
  wrap: () => TradeDetails,
  unwrap: () => TradeDetails,
  lendingDeposit: () => ExchangeDetails,
  lendingWithdrawal: () => ExchangeDetails,
  contractDeployment: () => ContractDetails,
  contractInteraction: () => ContractDetails,
  predictionsAddFunds: () => FundsDetails,
  predictionsWithdrawFunds: () => FundsDetails,
  predictionClaimWinnings: () => FundsDetails,
  perpsAddFunds: () => FundsDetails,
  perpsWithdrawFunds: () => FundsDetails,
  moneyAddFunds: () => FundsDetails,
  moneyWithdrawFunds: () => FundsDetails,
  claimKusdBonus: () => DepositDetails,
  default: () => DefaultDetails,
});

export function getDetailsTemplate({ type }: ActivityItem): ComponentType<TemplateProps> {
  return templates.find(type) ?? templates.find('default')!;
}

const amountOf = (item: ActivityItem) => ({ item, header: <ActivityDetailsAmountHeader item={item} /> });

function SendDetails({ item }: TemplateProps) {
  return <Standard {...amountOf(item)} addressRows={getActivityFromTo(item)} />;
}

function ApprovalDetails({ item: reported }: TemplateProps) {
  const item = useWholeApproval(reported);
  const header = <ActivityDetailsApprovalTokenSection item={item} />;
  return <Standard item={item} header={header} addressRows={{ spender: item.data.to }} showTotal={false} />;
}

function NftDetails({ item }: TemplateProps) {
  const { from, to, token, paymentToken } = item.data;
  return (
    <Standard {...amountOf(item)} addressRows={{ from, to }} token={item.type === 'nftMint' ? token : paymentToken} />
  );
}

function DepositDetails({ item }: TemplateProps) {
  return <Standard {...amountOf(item)} token={item.data.token} />;
}

function ExchangeDetails({ item }: TemplateProps) {
  return <Standard {...amountOf(item)} token={item.data.sourceToken} />;
}

function ContractDetails({ item }: TemplateProps) {
  const { from, to } = getActivityFromTo(item);
  return <Standard {...amountOf(item)} addressRows={{ from, contract: to }} />;
}

function DefaultDetails({ item }: TemplateProps) {
  return <Standard {...amountOf(item)} showFeesAndTotal={false} />;
}
