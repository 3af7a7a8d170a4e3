import {
  type BottomSheetRef,
  Button,
  ButtonRow,
  HelpText,
  HelpTextSeverity,
  KeyValueRow,
  Text,
  TextColor,
} from '@nembra/design-system';
import { PERPS_EVENT_VALUE, type PerpsPosition } from '@nembra/perps-controller';
import { BigNumber } from 'bignumber.js';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { percentAmounts } from '~/components/UI/AmountEntry';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import { formatPerpsFiat, formatPerpsPrice } from '~/util/perps';
import { usePerpsNavigation } from '../frame/usePerpsNavigation';
import { usePerpsLineState } from '../hooks/usePerpsConnectionState';
import { usePerpsLiveAccount, usePerpsLivePositions } from '../hooks/usePerpsLiveAccount';
import { usePerpsMarketData } from '../hooks/usePerpsMarketData';
import { usePerpsMaxSlippage } from '../hooks/usePerpsMaxSlippage';
import { usePerpsLivePrices } from '../hooks/usePerpsPrices';
import { calculateLiquidation, toHolding } from '../maths/liquidation';
import { describeLostExits } from '../order/describeOutcome';
import { describeCoins } from '../orders/describeCoins';
import { getPositionDirection } from '../orders/orderRules';
import { KeypadEntrySheet } from '../parts/KeypadEntrySheet';
import { PerpsActionSheet } from '../parts/PerpsActionSheet';
import { useFirstPress } from '../parts/useFirstPress';
import { PerpsTradeButtonsSelectorsIDs as ids } from '../testIds';
import { sideWord } from '../trading/sideWord';
import { readTrader } from '../trading/tradeSteps';
import { usePerpsTrading } from '../trading/usePerpsTrading';
import { getSpareMargin } from './getSpareMargin';

export type PositionSheet = 'modify' | 'flip' | 'margin' | 'addMargin' | 'removeMargin';

type SheetProps = { position: PerpsPosition; onOpen: (sheet: PositionSheet | undefined) => void };

/** The sheets for changing a position. */
export function PositionSheets({ sheet, position: opened, onOpen }: SheetProps & { sheet: PositionSheet | undefined }) {
  const { positions, isInitialLoading } = usePerpsLivePositions({ throttleMs: 500 });
  const position = isInitialLoading ? opened : positions.find(({ symbol }) => symbol === opened.symbol);
  // If the position was closed or flipped meanwhile, the sheet no longer applies.
  const isOther = !position || getPositionDirection(position.size) !== getPositionDirection(opened.size);
  const leave = useEffectEvent(() => onOpen(undefined));
  useEffect(() => {
    if (isOther) leave();
  }, [isOther]);
  if (isOther) return null;
  const props = { position, onOpen };
  switch (sheet) {
    case 'modify':
      return <PerpsSelectModifyActionView {...props} />;
    case 'flip':
      return <FlipSheet {...props} />;
    case 'margin':
      return <PerpsSelectAdjustMarginActionView {...props} />;
    case 'addMargin':
    case 'removeMargin':
      return <PerpsAdjustMarginActionSheet key={sheet} isAdding={sheet === 'addMargin'} {...props} />;
    default:
      return null;
  }
}

/** Chooses between enlarging, reducing and flipping a position. */
function PerpsSelectModifyActionView({ position, onOpen }: SheetProps) {
  const { navigateToOrder, navigateToClosePosition } = usePerpsNavigation();
  const isLong = getPositionDirection(position.size) !== 'short';
  const source = PERPS_EVENT_VALUE.SOURCE.PERP_ASSET_SCREEN;
  const leaveTo = (go: () => void) => () => {
    onOpen(undefined);
    go();
  };
  const act = {
    increase: leaveTo(() =>
      navigateToOrder({
        asset: position.symbol,
        direction: isLong ? 'long' : 'short',
        existingPosition: position,
        hideTPSL: true,
        source,
      }),
    ),
    reduce: leaveTo(() => navigateToClosePosition({ position, initialPercent: 50, source })),
    reverse: () => onOpen('flip'),
  };
  return (
    <PerpsActionSheet
      title={strings('perps.modify.title')}
      testID={ids.MODIFY_SHEET}
      onClose={() => onOpen(undefined)}
      onSelectAction={(action) => act[action]()}
      options={[
        {
          action: 'increase',
          iconName: 'Add',
          label: strings('perps.modify.increase'),
          description: strings('perps.modify.increase_text'),
          testID: `${ids.MODIFY_SHEET}-increase`,
        },
        {
          action: 'reduce',
          iconName: 'Minus',
          label: strings('perps.modify.reduce'),
          description: strings('perps.modify.reduce_text'),
          testID: `${ids.MODIFY_SHEET}-reduce`,
        },
        {
          action: 'reverse',
          iconName: 'SwapVertical',
          label: strings('perps.modify.reverse'),
          description: strings('perps.modify.reverse_text', { from: sideWord(isLong), to: sideWord(!isLong) }),
          testID: `${ids.MODIFY_SHEET}-reverse`,
        },
      ]}
    />
  );
}

function FlipSheet({ position, onOpen }: SheetProps) {
  const sheet = useRef<BottomSheetRef>(null);
  const { flipPosition } = usePerpsTrading();
  const [trader] = useState(readTrader);
  const { maxSlippageBps } = usePerpsMaxSlippage();
  const { isLive } = usePerpsLineState();
  const price = Number(usePerpsLivePrices({ symbols: [position.symbol], throttleMs: 500 })[position.symbol]?.price);
  const onFirstPress = useFirstPress();
  const isLong = getPositionDirection(position.size) !== 'short';
  const close = () => sheet.current?.onCloseBottomSheet();
  const size = describeCoins(position.size, position.symbol);
  return (
    <TitledSheet
      ref={sheet}
      title={strings('perps.flip.title', { direction: sideWord(!isLong) })}
      goBack={() => onOpen(undefined)}
      testID={ids.FLIP_SHEET}
      footer={
        <ButtonRow>
          <Button isFullWidth variant="secondary" onPress={close}>
            {strings('controls.cancel')}
          </Button>
          <Button
            isFullWidth
            // The slippage limit needs a price that the user has seen.
            isDisabled={!isLive || !(price > 0)}
            onPress={() =>
              onFirstPress(() => {
                void flipPosition(position, { maxSlippageBps, currentPrice: price }, { trader });
                close();
              })
            }
            testID={ids.FLIP_CONFIRM}
          >
            {strings('perps.flip.confirm')}
          </Button>
        </ButtonRow>
      }
    >
      <Text color={TextColor.TextAlternative}>
        {[strings('perps.flip.text', { size }), describeLostExits(position)].filter(Boolean).join(' ')}
      </Text>
      {isLive ? null : (
        <HelpText severity={HelpTextSeverity.Danger} showIcon>
          {strings('perps.order.validation.no_price')}
        </HelpText>
      )}
    </TitledSheet>
  );
}

function PerpsSelectAdjustMarginActionView({ onOpen }: SheetProps) {
  return (
    <PerpsActionSheet
      title={strings('perps.margin.title')}
      testID={ids.MARGIN_SHEET}
      onClose={() => onOpen(undefined)}
      onSelectAction={onOpen}
      options={[
        {
          action: 'addMargin',
          iconName: 'Add',
          label: strings('perps.margin.add'),
          description: strings('perps.margin.add_text'),
          testID: `${ids.MARGIN_SHEET}-add`,
        },
        {
          action: 'removeMargin',
          iconName: 'Minus',
          label: strings('perps.margin.remove'),
          description: strings('perps.margin.remove_text'),
          testID: `${ids.MARGIN_SHEET}-remove`,
        },
      ]}
    />
  );
}

/** Rounds down to cents, since the price may move before the change arrives. */
const toCents = (dollars: number) => Math.max(0, Math.floor(dollars * 100) / 100);

function PerpsAdjustMarginActionSheet({ position, isAdding, onOpen }: SheetProps & { isAdding: boolean }) {
  const mask = useMask();
  const { updateMargin } = usePerpsTrading();
  const [trader] = useState(readTrader);
  const { account } = usePerpsLiveAccount({ throttleMs: 500 });
  const [text, setText] = useState('');
  const { marketData } = usePerpsMarketData({ asset: position.symbol, isHeld: true });
  const isBound = !isAdding && marketData?.marginMode === 'strictIsolated';
  const most = toCents(isAdding ? Number(account?.spendableBalance ?? 0) : isBound ? 0 : getSpareMargin(position));
  const amount = Number(text) || 0;
  const held = toHolding(position);
  const next = calculateLiquidation({ ...held, cash: held.cash + (isAdding ? amount : -amount) }, position.maxLeverage);
  const written = mask(formatPerpsFiat(most));
  return (
    <KeypadEntrySheet
      title={strings(isAdding ? 'perps.margin.add' : 'perps.margin.remove')}
      text={text}
      prefix="$"
      decimals={2}
      note={isBound ? strings('perps.margin.bound') : strings('perps.margin.up_to', { amount: written })}
      error={amount > most ? strings('perps.margin.too_much', { amount: written }) : undefined}
      quickAmounts={percentAmounts(
        most > 0 ? (percent) => setText(new BigNumber(toCents((most * percent) / 100)).toFixed()) : undefined,
      )}
      confirmLabel={strings(isAdding ? 'perps.margin.add' : 'perps.margin.remove')}
      onChange={setText}
      onConfirm={() =>
        void updateMargin(position, `${isAdding ? '' : '-'}${new BigNumber(amount).toFixed()}`, { trader })
      }
      onClose={() => onOpen(undefined)}
      testID={`${ids.MARGIN_SHEET}-amount`}
    >
      <KeyValueRow
        keyLabel={strings('perps.margin.new_liquidation_price')}
        value={next === undefined ? strings('perps.position.no_liquidation') : formatPerpsPrice(next)}
      />
    </KeypadEntrySheet>
  );
}
