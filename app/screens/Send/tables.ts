import type { Table } from '~/util/tables';

declare module '~/util/tables' {
  interface Hubs {
    send: SendTables;
  }
}

export type SendTables = {
  /** Who turns a typed name into an address. Of those that take the name, the first that knows it counts. */
  recipientLookUps: Table<RecipientLookUp>;
};

export type RecipientQuestion = { name: string; chainId: string | undefined };

/** `foundBy` names the extension that says so, for nobody else vouches for it. */
export type RecipientAnswer = { address: string; foundBy?: string };

export type RecipientLookUp = {
  /** Whether this is a name of its kind. Asked at every keystroke, so it asks nobody. */
  takes(question: RecipientQuestion): boolean;
  /** Nothing for a name that stands for nobody. Fails when that cannot be told. */
  resolve(question: RecipientQuestion): Promise<RecipientAnswer | undefined>;
};
