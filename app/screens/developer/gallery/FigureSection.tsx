/*
 * Shows how Figure lays out amounts of very different length. The amounts arrive as finished
 * strings, with sign, currency and separators already in place.
 */
import { Figure, TextColor } from '@nembra/design-system';
import { Sample } from './Sample';

/**
 * The range runs from zero to trillions and down to 18 decimals, the smallest unit of ETH. The
 * euro sample sets decimalMark because its comma, not its point, starts the fraction.
 */
export function FigureSection() {
  return (
    <>
      <Sample name="Fiat">
        <Figure amount="$12,739.98" />
        <Figure amount="$0.00" />
      </Sample>
      <Sample name="Long">
        <Figure amount="$1,812,739.98" />
        <Figure amount="$123,456,789.98" />
        <Figure amount="-$9,123,456,789,012.98" />
      </Sample>
      <Sample name="With a unit">
        <Figure amount="0.25" unit="ETH" />
        <Figure amount="0.000000000000000001" unit="ETH" />
        <Figure amount="12,345,678.123456" unit="wstETHUSD" />
      </Sample>
      <Sample name="Other marks">
        <Figure amount="12.739,98 €" decimalMark="," />
      </Sample>
      <Sample name="Typing, hidden, old">
        <Figure amount="0.25" unit="ETH" hasCaret />
        <Figure amount="$12,739.98" isHidden />
        <Figure amount="$12,739.98" color={TextColor.TextAlternative} />
      </Sample>
    </>
  );
}
