export * from "#ui/components/modal-stack/contracts.ts";
