import { getInjectionTokenComponent2 } from "#core/container/components/injection-token-component.tsx";

/** Leads who has no npm to one. `toDo` is what needs it, such as "publish extensions". */
export const NpmMissing = getInjectionTokenComponent2<{ readonly toDo: string }>({
  id: "npm-missing",
})();
