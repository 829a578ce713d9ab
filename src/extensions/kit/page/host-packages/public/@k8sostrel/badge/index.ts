export * from "#ui/components/indicators/badge.tsx";
