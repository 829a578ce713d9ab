export * from "#ui/components/icons/icon.tsx";
export * from "#ui/components/icons/named-icons.tsx";
