import type { ReactNode } from "react";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";

export type ConfirmedAction = {
  readonly clusterId: string;
  readonly object: KubeObject;
  readonly question: () => ReactNode;
  /** Names the action: "Restart" */
  readonly labelOk: string;
  /** Shows in red that there is no way back. */
  readonly isDestructive?: boolean | undefined;
  readonly run: () => Promise<Result<unknown>>;
  /** What the user is told when it fails: `{ action: "restart Deployment", name: "default/web" }` */
  readonly failure: { readonly action: string; readonly name: string; readonly ending?: string };
};

/** Asks the user first, and tells him if it fails. Answers whether it was done. */
export const runConfirmedActionInjectionToken = getServiceInjectionToken<
  (action: ConfirmedAction) => Promise<boolean>
>("run-confirmed-kube-object-action");

/** Tells what is under way once that takes a while. Gives the function that ends it. */
export const tellWhileUnderWayInjectionToken =
  getServiceInjectionToken<(action: ReactNode) => Disposer>("tell-while-under-way");
