export * from "#ui/components/tabs/light-weight-tabs.tsx";
