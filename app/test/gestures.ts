import { page } from 'vitest/browser';

export const press = (testID: string) => page.getByTestId(testID).click();

export const type = (testID: string, text: string) => page.getByTestId(testID).fill(text);

/** By the whole of its words. */
export const button = (name: string) => page.getByRole('button', { name, exact: true });
