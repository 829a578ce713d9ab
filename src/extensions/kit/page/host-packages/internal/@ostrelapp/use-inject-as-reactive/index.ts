export { useInjectAsReactive } from "#core/container/components/use-sync-inject.ts";
