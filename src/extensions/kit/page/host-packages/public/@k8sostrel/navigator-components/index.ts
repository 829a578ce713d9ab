export * from "#ui/components/navigator-items/navigator-items.tsx";
