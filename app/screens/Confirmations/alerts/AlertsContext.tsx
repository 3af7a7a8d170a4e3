import { createContext, type ReactNode, useCallback, useContext, useState } from 'react';
import { type Alert, type RowAlertKey, Severity } from './types';

export type AlertsValue = {
  alerts: Alert[];
  fieldAlerts: Alert[];
  generalAlerts: Alert[];
  /** Alerts about rows that the view does not draw. */
  strayAlerts: Alert[];
  hasBlockingAlerts: boolean;
  hasDangerAlerts: boolean;
  unconfirmedDangerAlerts: Alert[];
  isAlertConfirmed(key: string): boolean;
  setAlertConfirmed(key: string, isConfirmed: boolean): void;
  /** Registers a row as drawn. Returns a function that undoes this. */
  noteRow(field: RowAlertKey): () => void;
};

const Context = createContext<AlertsValue | undefined>(undefined);

/** The alerts of one request, and which of them the user has acknowledged. Mount a new provider for each request. */
export function AlertsContextProvider({ alerts, children }: { alerts: Alert[]; children: ReactNode }) {
  const [confirmed, setConfirmed] = useState<Record<string, boolean>>({});
  const [rows, setRows] = useState<RowAlertKey[]>([]);
  const noteRow = useCallback((field: RowAlertKey) => {
    setRows((drawn) => [...drawn, field]);
    return () => setRows((drawn) => drawn.filter((_, index) => index !== drawn.indexOf(field)));
  }, []);
  const dangers = alerts.filter(isAcknowledgeable);
  const value: AlertsValue = {
    alerts,
    fieldAlerts: alerts.filter(({ field }) => field),
    generalAlerts: alerts.filter(({ field }) => !field),
    strayAlerts: alerts.filter(({ field }) => field && !rows.includes(field)),
    noteRow,
    hasBlockingAlerts: alerts.some(({ isBlocking }) => isBlocking),
    hasDangerAlerts: dangers.length > 0,
    unconfirmedDangerAlerts: dangers.filter(({ key }) => !confirmed[key]),
    isAlertConfirmed: (key) => confirmed[key] === true,
    setAlertConfirmed: (key, isConfirmed) => setConfirmed((earlier) => ({ ...earlier, [key]: isConfirmed })),
  };
  return <Context value={value}>{children}</Context>;
}

export function useAlerts(): AlertsValue {
  const value = useContext(Context);
  if (!value) throw new Error('This piece belongs inside a confirmation');
  return value;
}

/** Whether the alert is a danger that the user may accept. */
export const isAcknowledgeable = ({ severity, isBlocking }: Alert) => severity === Severity.Danger && !isBlocking;
