export * from "#extensions/kit/page/resource-menu.tsx";
