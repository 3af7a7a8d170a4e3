/*
 * Turns a problem with an entered amount into a localized danger text; the one about decimals
 * names the token and how many decimals it takes.
 */
import { HelpText, HelpTextSeverity } from '@nembra/design-system';
import { strings } from '~/locales/i18n';

type EntryProblemProps = { problem: 'too_many_decimals' | 'too_much' | 'too_little'; symbol: string; decimals: number };

export function EntryProblem({ problem, symbol, decimals }: EntryProblemProps) {
  const text =
    problem === 'too_many_decimals'
      ? strings('ecosystem.entry.decimals', { symbol, decimals })
      : strings('ecosystem.entry.too_much', { symbol });
  return <HelpText severity={HelpTextSeverity.Danger}>{text}</HelpText>;
}
