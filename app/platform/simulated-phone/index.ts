import type { DiskFolder, SimulatedPhone } from './types';

export type { PhoneSettings, ShownPush } from './types';

// These exist only in the browser; a real phone needs no simulation.
export declare const simulatedPhone: SimulatedPhone;
export declare function diskFolder(name: string): DiskFolder;
