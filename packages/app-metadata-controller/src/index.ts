export * from './AppMetadataController';
