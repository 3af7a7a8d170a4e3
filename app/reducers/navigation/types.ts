export type NavigationState = {
  currentRoute: string;
  currentBottomNavRoute: string;
};
