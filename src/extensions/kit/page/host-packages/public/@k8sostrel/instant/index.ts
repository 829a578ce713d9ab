export { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
