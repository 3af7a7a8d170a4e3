import {
  ButtonIcon,
  SensitiveText,
  TabEmptyState,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
  useThemeColors,
} from '@nembra/design-system';
import {
  getOpeningMargin,
  getPerpsDisplaySymbol,
  PERPS_EVENT_VALUE,
  type PerpsOrder,
  type PerpsPosition,
} from '@nembra/perps-controller';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { TabsBar } from '~/component-library/components/Tabs/TabsBar';
import { strings } from '~/locales/i18n';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { useParams } from '~/util/navigation/navUtils';
import { formatPercentage, formatPnl } from '~/util/perps';
import { type MarketDetailsParams, usePerpsNavigation } from '../frame/usePerpsNavigation';
import { usePerpsLiveOrders, usePerpsLivePositions } from '../hooks/usePerpsLiveAccount';
import { usePerpsMarkets } from '../hooks/usePerpsMarkets';
import { PerpsPositionCard } from '../market/PerpsPositionCard';
import { usePositionActions } from '../market/usePositionActions';
import { EditOrderSheet } from '../orders/EditOrderSheet';
import { buildDisplayOrdersWithSyntheticTpsl } from '../orders/orderDisplay';
import { getOrderPositionDirection, getPositionDirection } from '../orders/orderRules';
import { PerpsCloseAllPositionsSheet } from '../position/BatchSheets';
import {
  getPerpsProOrderRowSelector,
  getPerpsProPositionRowSelector,
  PerpsProMarketViewSelectorsIDs as ids,
} from '../testIds';
import { usePerpsTradeEntry, usePerpsTrading } from '../trading/usePerpsTrading';
import { PerpsProModalPortal } from './PerpsProModalPortal';
import { PerpsProOrderCard } from './PerpsProOrderCard';
import { PerpsProOrdersSortSheet, PerpsProPositionsSortSheet } from './PerpsProSortSheet';
import { type SideFilter, sortProOrders, sortProPositions } from './proSorting';
import { usePerpsProOrdersPreferences, usePerpsProPositionsPreferences } from './useProPreferences';

const TABS = ['positions', 'orders'] as const;
const NEXT_FILTER: Record<SideFilter, SideFilter> = { all: 'long', long: 'short', short: 'all' };

/** The user's positions and orders in all markets. */
export function PerpsProPositionsPanel({ symbol }: { symbol: string }) {
  const tw = useTailwind();
  const { initialTab } = useParams<MarketDetailsParams>();
  const [tab, setTab] = useState<(typeof TABS)[number]>(initialTab === 'orders' ? 'orders' : 'positions');
  const [sheet, setSheet] = useState<'sort' | 'closeAll'>();
  const { markets } = usePerpsMarkets();
  const all = { positions: usePerpsLivePositions({ throttleMs: 500 }), orders: usePerpsLiveOrders() };
  const ofPositions = usePerpsProPositionsPreferences();
  const ofOrders = usePerpsProOrdersPreferences();
  const { getActions, sheets, closeSheets } = usePositionActions();
  const { sideFilter, setSideFilter } = tab === 'positions' ? ofPositions : ofOrders;
  const matches = (filter: SideFilter, direction: string) => filter === 'all' || filter === direction;

  const fundingRates = Object.fromEntries(markets.map((market) => [market.symbol, market.fundingRate ?? 0]));
  const positions = sortProPositions(
    all.positions.positions.filter(({ size }) => matches(ofPositions.sideFilter, getPositionDirection(size))),
    ofPositions.sortConfig,
    fundingRates,
  );
  const orders = sortProOrders(
    buildDisplayOrdersWithSyntheticTpsl(all.orders.orders).filter((order) =>
      matches(ofOrders.sideFilter, getOrderPositionDirection(order)),
    ),
    ofOrders.sortConfig,
  );
  // "Close all" would include positions that the filter hides.
  const canCloseAll = positions.length === all.positions.positions.length;
  const closeSheet = () => {
    setSheet(undefined);
    closeSheets();
  };

  return (
    <View>
      <TabsBar
        tabs={[
          {
            key: 'positions',
            label: strings('perps.position.list.title'),
            count: positions.length,
            testID: `${ids.PANEL_TAB}positions`,
          },
          {
            key: 'orders',
            label: strings('perps.pro_positions_panel.orders'),
            count: orders.length,
            testID: `${ids.PANEL_TAB}orders`,
          },
        ]}
        activeIndex={TABS.indexOf(tab)}
        onTabPress={(index) => setTab(TABS[index] ?? 'positions')}
        endAccessory={
          <View style={tw('flex-row items-center')}>
            <Touchable
              onPress={() => setSideFilter(NEXT_FILTER[sideFilter])}
              accessibilityLabel={strings(`perps.pro_positions_panel.filter_${sideFilter}`)}
              style={tw('h-11 w-11 items-center justify-center rounded-lg')}
              testID={ids.SIDE_FILTER}
            >
              <ProPositionSideFilterIcon sideFilter={sideFilter} />
            </Touchable>
            <ButtonIcon
              iconName="Filter"
              accessibilityLabel={strings('perps.pro_positions_panel.sort.title')}
              onPress={() => setSheet('sort')}
              testID={ids.SORT}
            />
          </View>
        }
      />
      <View style={tw('px-6')}>
        {tab === 'positions' ? (
          positions.length > 0 ? (
            <View testID={ids.POSITIONS_LIST}>
              <PerpsProUnrealizedPnl
                positions={positions}
                onCloseAll={canCloseAll ? () => setSheet('closeAll') : undefined}
              />
              {positions.map((position) => (
                <PerpsPositionCard
                  key={position.symbol}
                  position={position}
                  title={<MarketTitle symbol={position.symbol} shown={symbol} />}
                  {...getActions(position)}
                  testID={getPerpsProPositionRowSelector(position.symbol)}
                />
              ))}
            </View>
          ) : all.positions.isInitialLoading ? null : (
            <Empty kind="positions" sideFilter={sideFilter} />
          )
        ) : orders.length > 0 ? (
          <OpenOrders orders={orders} shown={symbol} />
        ) : all.orders.isInitialLoading ? null : (
          <Empty kind="orders" sideFilter={sideFilter} />
        )}
      </View>
      {sheet || sheets ? (
        <PerpsProModalPortal onRequestClose={closeSheet}>
          {sheet === 'closeAll' ? <PerpsCloseAllPositionsSheet onClose={closeSheet} /> : null}
          {sheet === 'sort' && tab === 'positions' ? (
            <PerpsProPositionsSortSheet
              sortConfig={ofPositions.sortConfig}
              onApply={ofPositions.setSortConfig}
              onClose={closeSheet}
            />
          ) : null}
          {sheet === 'sort' && tab === 'orders' ? (
            <PerpsProOrdersSortSheet
              sortConfig={ofOrders.sortConfig}
              onApply={ofOrders.setSortConfig}
              onClose={closeSheet}
            />
          ) : null}
          {sheets}
        </PerpsProModalPortal>
      ) : null}
    </View>
  );
}

/** A position's title, which opens its market. */
function MarketTitle({ symbol, shown }: { symbol: string; shown: string }) {
  const { replaceMarket } = usePerpsNavigation();
  const ticker = getPerpsDisplaySymbol(symbol);
  return symbol === shown ? (
    <Text variant={TextVariant.SectionHeading} accessibilityRole="header">
      {ticker}
    </Text>
  ) : (
    <TextButton onPress={() => replaceMarket({ symbol })} textProps={{ variant: TextVariant.SectionHeading }}>
      {ticker}
    </TextButton>
  );
}

/** Open orders, of which only one can be changed or cancelled at a time. */
function OpenOrders({ orders, shown }: { orders: readonly PerpsOrder[]; shown: string }) {
  const { navigateToOrderDetails } = usePerpsNavigation();
  const { cancelOrder } = usePerpsTrading();
  const [editing, setEditing] = useState<{ order: PerpsOrder; field: 'price' | 'size' }>();
  const [isBusy, setBusy] = useState(false);
  const closeSheet = () => setEditing(undefined);
  const cancel = async (order: PerpsOrder) => {
    setBusy(true);
    await cancelOrder(order, { source: PERPS_EVENT_VALUE.SOURCE.PERP_ASSET_SCREEN });
    setBusy(false);
  };
  return (
    <View testID={ids.ORDERS_LIST}>
      {orders.map((order, index) => (
        <PerpsProOrderCard
          key={order.orderId}
          order={order}
          title={<MarketTitle symbol={order.symbol} shown={shown} />}
          isBusy={isBusy}
          onPress={() => navigateToOrderDetails({ order })}
          onCancel={() => void cancel(order)}
          onEdit={(field) => setEditing({ order, field })}
          testID={getPerpsProOrderRowSelector(order.symbol, index)}
        />
      ))}
      {editing ? (
        <PerpsProModalPortal onRequestClose={closeSheet}>
          <EditOrderSheet {...editing} onClose={closeSheet} onSending={setBusy} />
        </PerpsProModalPortal>
      ) : null}
    </View>
  );
}

function PerpsProUnrealizedPnl({ positions, onCloseAll }: { positions: PerpsPosition[]; onCloseAll?: () => void }) {
  const tw = useTailwind();
  const isHidden = useSelector(selectPrivacyMode);
  const enter = usePerpsTradeEntry();
  const sum = (read: (position: PerpsPosition) => number) =>
    positions.reduce((total, position) => total + (read(position) || 0), 0);
  const pnl = sum(({ unrealizedPnl }) => Number(unrealizedPnl));
  const margin = sum(getOpeningMargin);
  const share = margin > 0 ? ` (${formatPercentage((pnl / margin) * 100, 1)})` : '';
  return (
    <View style={tw('min-h-16 flex-row items-center justify-between pt-3')}>
      <View>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {strings('perps.pro_positions_panel.on_open_positions')}
        </Text>
        <SensitiveText
          fontWeight="medium"
          isHidden={isHidden}
          color={isHidden ? TextColor.TextAlternative : pnl < 0 ? TextColor.ErrorDefault : TextColor.SuccessDefault}
        >
          {`${formatPnl(pnl)}${share}`}
        </SensitiveText>
      </View>
      {onCloseAll ? (
        <TextButton
          onPress={() => void enter(PERPS_EVENT_VALUE.SOURCE.TRADE_ACTION, onCloseAll)}
          testID={ids.CLOSE_ALL}
        >
          {strings('perps.position.list.close_all')}
        </TextButton>
      ) : null}
    </View>
  );
}

function Empty({ kind, sideFilter }: { kind: 'positions' | 'orders'; sideFilter: SideFilter }) {
  const tw = useTailwind();
  const side = sideFilter === 'all' ? undefined : strings(`perps.market.${sideFilter}_lowercase`);
  return (
    <View style={tw('items-center py-8')}>
      <TabEmptyState
        description={
          side
            ? strings(`perps.pro_positions_panel.${kind}_empty_filtered`, { side })
            : strings(`perps.pro_positions_panel.${kind}_empty`)
        }
      />
    </View>
  );
}

const BARS = {
  all: [18, 14, 14, 10],
  long: [18, 14, 10],
  short: [18, 14, 10],
} as const;

/** An icon of order book bars that shows the filtered side. */
function ProPositionSideFilterIcon({ sideFilter }: { sideFilter: SideFilter }) {
  const colors = useThemeColors();
  const isLong = (index: number) => sideFilter === 'long' || (sideFilter === 'all' && index < 2);
  return (
    <View style={{ gap: 2, width: 18 }}>
      {BARS[sideFilter].map((width, index) => (
        <View
          // biome-ignore lint/suspicious/noArrayIndexKey: the bars have no identity other than their order.
          key={index}
          style={{
            width,
            height: 3,
            borderRadius: 1,
            backgroundColor: colors[isLong(index) ? 'success-default' : 'error-default'],
          }}
        />
      ))}
    </View>
  );
}
