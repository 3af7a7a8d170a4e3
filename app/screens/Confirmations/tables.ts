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
  /** The view for each transaction type. A type without an entry is shown as a contract call. */
  views: Table<ConfirmationView, TransactionType>;
  /** Shown on the whole screen until the request is there. Without an entry, a spinner is shown. */
  loaders: Table<ComponentType<ConfirmationLoaderProps>, ConfirmationLoader>;
  /** Providers around each request, the first one outermost. The alerts are read inside them. */
  providers: Table<ProviderComponent>;
  /** Hooks, all called for every request, including signatures. Their alerts are shown in this order. */
  alerts: Table<() => Alert[]>;
  /** Hooks, all called for every request. Each returns a function that wraps the submission of a confirmed request. */
  submissions: Table<() => LeadSubmission>;
  /** Sheets of features, by approval type. The approval's data must pass `requestSheets/requests.ts`. */
  sheets: Table<ComponentType, ApprovalType>;
  /** Rows below the title of every request, from top to bottom. Each renders nothing where it does not apply. */
  rows: Table<ComponentType>;
};

/** Has to call `submit`, and to resolve or reject with it. */
export type LeadSubmission = (submit: () => Promise<void>) => Promise<void>;

/** The view of a transaction type. For a known theft, the screen always uses its own title and footer. */
export type ConfirmationView = {
  /** An alert is shown on the `AlertRow` of its field, or above the view if that row is not drawn. */
  Info: ComponentType;
  /** The title of the bar, and the sentence that follows the requester's name. */
  getTitle?(transaction: TransactionMeta): ConfirmationTitle | undefined;
  /** Replaces the two buttons, so it must also offer a way to reject. */
  Footer?: ComponentType<ConfirmationFooterProps>;
  /**
   * Shows a back arrow in the bar. It leaves the request unless `qxPayRequestInProgressNavHandler` holds a function.
   */
  hasBackArrow?: boolean;
  /** For a view that fills the screen, such as one with a keypad. */
  disablesScroll?: boolean;
  /** The footer itself says why the request cannot be confirmed. */
  tellsWhatBlocks?: boolean;
  /** Returns to the screen that made the request, which shows the payment's progress. Otherwise Activity opens. */
  returnsToSource?: boolean;
  /** Whether others send the transaction at their cost, so that its sender pays no network fee. */
  isSentByOthers?(transaction: TransactionMeta): boolean;
  /** Also used for a batch built by the wallet that contains a call of this type; never for a site's batch. */
  showsOwnBatches?: boolean;
};

export type ConfirmationTitle = { title: string; subTitle?: string };

export type ConfirmationFooterProps = {
  /**
   * Shows the alerts that must be read first, or confirms if there are none. Never accept the request in another way.
   */
  onConfirm(): void;
  onReject(): void;
  isDisabled: boolean;
  isAnswering: boolean;
};

export type ConfirmationLoaderProps = { onBack?: () => void };
