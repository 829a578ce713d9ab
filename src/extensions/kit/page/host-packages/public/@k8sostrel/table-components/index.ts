export * from "#ui/components/table/header-components.tsx";
