import { type IconName, TagSeverity, TextColor } from '@nembra/design-system';
import { strings } from '~/locales/i18n';

type Impact = string | undefined;

export function getImpactLabel(impact: Impact): string {
  if (impact === 'positive') return strings('whats_happening.impact.bullish');
  if (impact === 'negative') return strings('whats_happening.impact.bearish');
  return strings('whats_happening.impact.neutral');
}

export function getImpactTagSeverity(impact: Impact): TagSeverity {
  if (impact === 'positive') return TagSeverity.Success;
  return impact === 'negative' ? TagSeverity.Danger : TagSeverity.Neutral;
}

export function getImpactBackgroundClass(impact: Impact): string {
  if (impact === 'positive') return 'bg-success-muted';
  return impact === 'negative' ? 'bg-error-muted' : 'bg-muted';
}

export function getImpactTextColor(impact: Impact): TextColor {
  if (impact === 'positive') return TextColor.SuccessDefault;
  return impact === 'negative' ? TextColor.ErrorDefault : TextColor.TextAlternative;
}

export function getImpactIconName(impact: Impact): IconName {
  if (impact === 'positive') return 'TrendUp';
  return impact === 'negative' ? 'TrendDown' : 'Minus';
}
