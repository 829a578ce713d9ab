export * from "#ui/components/buttons/button.tsx";
