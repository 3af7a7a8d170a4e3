/*
 * Shows how a withdrawal moves the health factor, as one coloured row with an explanation behind
 * its info button. The simulation's risk picks the colour and its two factors make the text. The
 * explanation reuses the same colours, so it doubles as a legend for the row.
 */
import { KeyValueRow, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { BigNumber } from 'bignumber.js';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { formatAmountWithLocaleSeparators } from '~/util/amounts';
import { AAVE_WITHDRAWAL_RISKS, type AaveWithdrawalRisk, type HealthFactorSimulation } from '../withdrawalRisk/aaveV3';
import { INFINITE } from '../withdrawalRisk/readPool';
import { InfoButton } from './InfoButton';
import { EarnLendingSelectorsIDs } from './testIds';

const { HIGH, LOW, MEDIUM, UNKNOWN, VERY_HIGH } = AAVE_WITHDRAWAL_RISKS;

/**
 * The Record type makes the compiler demand a colour for a newly added risk. UNKNOWN, MEDIUM and
 * HIGH share one colour, so the text has to tell them apart.
 */
const COLORS: Record<AaveWithdrawalRisk, TextColor> = {
  [UNKNOWN]: TextColor.WarningDefault,
  [LOW]: TextColor.SuccessDefault,
  [MEDIUM]: TextColor.WarningDefault,
  [HIGH]: TextColor.WarningDefault,
  [VERY_HIGH]: TextColor.ErrorDefault,
};

/** The health factor of the account's loans before and after a withdrawal. */
export function HealthFactorRow({ before, after, risk }: HealthFactorSimulation) {
  return (
    <KeyValueRow
      keyLabel={strings('earn_lending.withdraw.health_factor')}
      keyEndAccessory={
        <InfoButton title={strings('earn_lending.withdraw.health_factor')}>
          <Explanation />
        </InfoButton>
      }
      value={describe({ before, after, risk })}
      valueTextProps={{ color: COLORS[risk] }}
      testID={EarnLendingSelectorsIDs.HEALTH_FACTOR}
    />
  );
}

/**
 * Lists the four real levels from low to very high; UNKNOWN is left out, since it stands for a
 * missing answer and not for a level.
 */
function Explanation() {
  const tw = useTailwind();
  return (
    <View style={tw('gap-3')}>
      <Text>{strings('earn_lending.withdraw.health_factor_info')}</Text>
      {([LOW, MEDIUM, HIGH, VERY_HIGH] as const).map((risk) => (
        <Text key={risk} variant={TextVariant.BodySm} color={COLORS[risk]}>
          {strings(`earn_lending.withdraw.health_factor_levels.${risk}`)}
        </Text>
      ))}
    </View>
  );
}

/**
 * Handles the two cases without a usable number first, because write would have to parse them.
 * Otherwise '2.456' and '1.999' become "2.45 → 1.99"; ordinary rounding would show the second as
 * 2.00.
 */
function describe({ before, after, risk }: HealthFactorSimulation): string {
  if (risk === UNKNOWN) return strings('earn_lending.withdraw.unknown');
  if (after === INFINITE) return strings('earn_lending.withdraw.no_debt');
  return `${write(before)} → ${write(after)}`;
}

/** Rounded down, so that 1.999 does not look safe. */
function write(healthFactor: string): string {
  return formatAmountWithLocaleSeparators(new BigNumber(healthFactor).toFixed(2, BigNumber.ROUND_FLOOR));
}
