export * from './createFormatters';
