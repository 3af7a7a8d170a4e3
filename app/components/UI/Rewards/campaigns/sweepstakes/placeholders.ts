/** The placeholders in the programme's texts about a draw. */
export const WEEK_NUMBER_PLACEHOLDER = '{number}';
export const ENTRIES_COUNT_PLACEHOLDER = '{count}';
export const AMOUNT_PLACEHOLDER = '{amount}';

/** Replaces the first placeholder. A "$&" in the value is not interpreted. */
export const fillPlaceholder = (template: string, placeholder: string, value: string): string =>
  template.replace(placeholder, () => value);

export const formatWeekTitle = (template: string, week: number): string =>
  fillPlaceholder(template, WEEK_NUMBER_PLACEHOLDER, `${week}`);
