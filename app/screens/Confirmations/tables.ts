import type { ApprovalType } from '@nembra/primitives';
import type { TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import type { ComponentType } from 'react';
import type { Table } from '~/util/tables';
import type { ProviderComponent } from '~/util/tables/Providers';
import type { Alert } from './alerts/types';
import type { ConfirmationLoader } from './types';

declare module '~/util/tables' {
  interface Hubs {
    confirm: ConfirmTables;
  }
}

export type ConfirmTables = {
  /** A transaction of a type without a line is shown as the call that it is. */
  views: Table<ConfirmationView, TransactionType>;
  /** The whole screen until the request is there. Without a line it shows a spinner. */
  loaders: Table<ComponentType<ConfirmationLoaderProps>, ConfirmationLoader>;
  /** Around each request, the first one outermost. The alerts stand inside of them. */
  providers: Table<ProviderComponent>;
  /** Hooks, all called for every request, signatures too. Their alerts are shown in this order. */
  alerts: Table<() => Alert[]>;
  /** Hooks, all called for every request. Each gives what leads a confirmed request through its submission. */
  submissions: Table<() => LeadSubmission>;
  /** Sheets of features, by the type of approval that each answers. Its data has to pass `requestSheets/requests.ts`. */
  sheets: Table<ComponentType, ApprovalType>;
  /** What stands below the title of every request, from top to bottom. Each draws nothing where it does not apply. */
  rows: Table<ComponentType>;
};

/** Has to run `submit`, and to end as that does. */
export type LeadSubmission = (submit: () => Promise<void>) => Promise<void>;

/** For a known theft the title and the footer are always the screen's own. */
export type ConfirmationView = {
  /** An alert stands on the `AlertRow` of its field, and above the view where that has no such row. */
  Info: ComponentType;
  /** The words of the bar, and the sentence that follows the name of who asks. */
  getTitle?(transaction: TransactionMeta): ConfirmationTitle | undefined;
  /** In place of the two buttons, so it also has to offer a way to say no. */
  Footer?: ComponentType<ConfirmationFooterProps>;
  /** An arrow in the bar leads back, at first out of the request: see `qxPayRequestInProgressNavHandler`. */
  hasBackArrow?: boolean;
  /** It fills the screen by itself, as one with a keypad does. */
  disablesScroll?: boolean;
  /** The footer says by itself why the request cannot be confirmed. */
  tellsWhatBlocks?: boolean;
  /** The screen from which it was asked tells how the payment goes on. Otherwise Activity opens after it. */
  returnsToSource?: boolean;
  /** Others send it at their own cost: the network asks its sender for nothing. */
  isSentByOthers?(transaction: TransactionMeta): boolean;
  /** It also shows a batch of the wallet's own making that holds a call of its type; never a site's. */
  showsOwnBatches?: boolean;
};

export type ConfirmationTitle = { title: string; subTitle?: string };

export type ConfirmationFooterProps = {
  /** Shows the alerts that have to be read first, and confirms when there are none. Never accept the request otherwise. */
  onConfirm(): void;
  onReject(): void;
  isDisabled: boolean;
  isAnswering: boolean;
};

export type ConfirmationLoaderProps = { onBack?: () => void };
