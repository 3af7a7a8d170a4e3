import { ButtonIcon } from '@nembra/design-system';
import type { ComponentType } from 'react';
import { ComponentErrorBoundary } from '~/components/UI/ComponentErrorBoundary';
import { StockBadge, useRWAToken } from '~/components/UI/Tokens';
import { strings } from '~/locales/i18n';
import { type OpenTable, openTable } from '~/util/tables';
import { Balance } from './facts/Balance';
import { ScamWarningIcon } from './facts/ScamWarning';
import { SecurityEntry } from './facts/SecurityEntry';
import { TokenDetailsSection } from './facts/TokenDetailsSection';
import { TokenNotices } from './facts/TokenNotices';
import { Price } from './price/Price';
import type { TokenPage } from './tables';
import { TokenOverviewSelectorsIDs as ids } from './testIds';
import { TokenDetailsAction } from './tracking';

export const headerButtons = openTable('tokenPage', 'headerButtons', {
  scamWarning: () => ScamWarningIcon,
  stock: () => Stock,
  share: () => Share,
});

export const sections = openTable('tokenPage', 'sections', {
  price: () => Price,
  balance: () => Balance,
  notices: () => Notices,
  details: () => Details,
  security: () => SecurityEntry,
});

/** Renders the entries of one of the page's tables. An entry that fails leaves the others visible. */
export function Pieces({ table, page }: { table: OpenTable<ComponentType<TokenPage>>; page: TokenPage }) {
  return table.lines().map(([name, Piece]) => (
    <ComponentErrorBoundary key={name} componentLabel={`Token page ${name}`}>
      <Piece {...page} />
    </ComponentErrorBoundary>
  ));
}

function Stock({ token }: TokenPage) {
  return useRWAToken().isStockToken(token) ? <StockBadge token={token} /> : null;
}

function Share({ track, openSheet }: TokenPage) {
  const share = () => {
    track(TokenDetailsAction.Share);
    openSheet('share');
  };
  return (
    <ButtonIcon
      iconName="Share"
      accessibilityLabel={strings('asset_overview.share.title')}
      onPress={share}
      twClassName="-mr-2"
      testID={ids.SHARE_BUTTON}
    />
  );
}

function Notices({ token, network, balance, openSheet }: TokenPage) {
  return <TokenNotices token={token} network={network} balance={balance} onAddNetwork={() => openSheet('network')} />;
}

function Details({ token, market, network, track }: TokenPage) {
  return (
    <TokenDetailsSection
      token={token}
      figures={market.figures}
      networkName={network.name}
      onCopied={() => track(TokenDetailsAction.CopyTokenAddress)}
    />
  );
}
