export * from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
