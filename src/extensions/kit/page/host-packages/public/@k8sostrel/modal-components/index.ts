export * from "#ui/components/modals/frame.tsx";
