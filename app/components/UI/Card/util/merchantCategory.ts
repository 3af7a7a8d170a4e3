import { CardMerchantCategory } from '@nembra/card-controller';
import type { IconName } from '@nembra/design-system';
import { strings, type TextKey } from '~/locales/i18n';

const CATEGORIES: Record<CardMerchantCategory, { label: TextKey; icon: IconName }> = {
  [CardMerchantCategory.Subscriptions]: { label: 'card.transactions.categories.subscriptions', icon: 'Refresh' },
  [CardMerchantCategory.Food]: { label: 'card.transactions.categories.food', icon: 'Utensils' },
  [CardMerchantCategory.Travel]: { label: 'card.transactions.categories.travel', icon: 'Plane' },
  [CardMerchantCategory.Entertainment]: { label: 'card.transactions.categories.entertainment', icon: 'Ticket' },
  [CardMerchantCategory.Health]: { label: 'card.transactions.categories.health', icon: 'Heart' },
  [CardMerchantCategory.Atm]: { label: 'card.transactions.categories.atm', icon: 'Banknote' },
  [CardMerchantCategory.Utilities]: { label: 'card.transactions.categories.utilities', icon: 'Lightbulb' },
  [CardMerchantCategory.Misc]: { label: 'card.transactions.categories.misc', icon: 'ShoppingBag' },
};

const find = (category: string | undefined) =>
  category !== undefined && Object.hasOwn(CATEGORIES, category)
    ? CATEGORIES[category as CardMerchantCategory]
    : undefined;

export function getMerchantCategoryLabel(category: string | undefined): string | undefined {
  const known = find(category);
  return known && strings(known.label);
}

export const getMerchantCategoryIcon = (category: string | undefined): IconName => find(category)?.icon ?? 'Card';
