export * from "#ui/components/drawer/condition-badge.tsx";
export * from "#ui/components/drawer/rows.tsx";
