export * from './ClientController';
