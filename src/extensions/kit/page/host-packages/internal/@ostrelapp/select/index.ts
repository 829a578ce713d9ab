export * from "#ui/components/select/multi-select.tsx";
export * from "#ui/components/select/select.tsx";
