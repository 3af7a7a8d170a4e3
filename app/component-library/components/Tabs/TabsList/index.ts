export { TabsList as default, type TabsListProps, type TabsListRef, TabView } from './TabsList';
