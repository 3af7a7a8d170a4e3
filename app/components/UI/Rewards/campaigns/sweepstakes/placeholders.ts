/** What the programme's texts of a draw leave open. */
export const WEEK_NUMBER_PLACEHOLDER = '{number}';
export const ENTRIES_COUNT_PLACEHOLDER = '{count}';
export const AMOUNT_PLACEHOLDER = '{amount}';

/** Fills the first of them. A "$&" in the value stays what it is. */
export const fillPlaceholder = (template: string, placeholder: string, value: string): string =>
  template.replace(placeholder, () => value);

export const formatWeekTitle = (template: string, week: number): string =>
  fillPlaceholder(template, WEEK_NUMBER_PLACEHOLDER, `${week}`);
