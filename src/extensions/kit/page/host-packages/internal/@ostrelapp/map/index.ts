export * from "#ui/components/layout/mapped.tsx";
