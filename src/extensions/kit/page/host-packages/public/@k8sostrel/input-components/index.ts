export * from "#ui/components/buttons/action-buttons.tsx";
export * from "#ui/components/filters/filter-chip.tsx";
export * from "#ui/components/filters/multi-select-drop-down.tsx";
export * from "#ui/components/filters/search-input.tsx";
export * from "#ui/components/inputs/list-boxes.tsx";
export * from "#ui/components/inputs/text-input.tsx";
