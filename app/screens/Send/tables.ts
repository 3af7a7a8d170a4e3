import type { Table } from '~/util/tables';

declare module '~/util/tables' {
  interface Hubs {
    send: SendTables;
  }
}

export type SendTables = {
  /** Services that resolve a typed name to an address. The first one that accepts and knows the name is used. */
  recipientLookUps: Table<RecipientLookUp>;
};

export type RecipientQuestion = { name: string; chainId: string | undefined };

/** `foundBy` names the extension that resolved the name, because its answer is otherwise unverified. */
export type RecipientAnswer = { address: string; foundBy?: string };

export type RecipientLookUp = {
  /** Whether the name has the right form. Called at every keystroke, so it must not send requests. */
  takes(question: RecipientQuestion): boolean;
  /** Resolves to undefined if the name has no address. Rejects if that could not be determined. */
  resolve(question: RecipientQuestion): Promise<RecipientAnswer | undefined>;
};
