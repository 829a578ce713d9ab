/*
 * Turns a form component into a window dialog that other code opens through an injected function.
 * One observable box per dialog links the two: the opener puts parameters into it, and the mounted
 * component shows the content for as long as the box holds any. Closing sets the box back to
 * undefined, which unmounts the content and drops its local state.
 */
import { observable, runInAction } from "mobx";
import { observer } from "mobx-react";
import { type ComponentType, Suspense } from "react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import type { InjectionToken2 } from "#core/container/injection-token.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { selectedClusterTabInjectionToken } from "#resources/tabs/contracts.ts";
import { Dialog } from "#ui/components/modals/dialog.tsx";
import { reactApplicationChildInjectionToken } from "#workspace/window-root/contracts.ts";

type Open<Parameters> = (parameters: Parameters) => unknown;

type Options<Parameters extends ClusterTab> = {
  readonly id: string;
  /**
   * Each dialog needs a token of its own, through which callers get the opener.
   */
  readonly openInjectionToken: InjectionToken2<() => Open<Parameters>>;
  /** What the dialog holds. It begins anew each time that the dialog opens. */
  readonly Content: ComponentType<Parameters & { readonly close: () => void }>;
  readonly wide?: boolean;
};

/** Declares a dialog of the window for what belongs to a cluster, and the function that opens it. */
export const declareDialog = <Parameters extends ClusterTab>({
  id,
  openInjectionToken,
  Content,
  wide,
}: Options<Parameters>) => {
  // Injected by both the component and the opener, which must share the same box.
  const stateInjectable = getInjectable({
    id: `${id}-state`,
    // With deep set to false, MobX keeps the parameters as the object given and tracks only its
    // replacement.
    instantiate: () => observable.box<Parameters | undefined>(undefined, { deep: false }),
  });

  const ClusterDialog = observer(() => {
    const state = useInject(stateInjectable);
    const parameters = state.get();
    const close = () => runInAction(() => state.set(undefined));

    return (
      <Dialog isOpen={parameters !== undefined} wide={wide ?? false} close={close}>
        <Suspense>{parameters && <Content {...parameters} close={close} />}</Suspense>
      </Dialog>
    );
  });

  return getInjectableBunch({
    stateInjectable,
    openInjectable: getInjectable({
      id: `open-${id}`,
      injectionToken: openInjectionToken,
      instantiate: (di) => {
        const state = di.inject(stateInjectable);

        return async (given?: Parameters) => {
          // Given parameters win; without them the selected cluster tab is read at the moment of
          // the call. If that is undefined, the dialog stays closed.
          const parameters = given ?? (await di.inject(selectedClusterTabInjectionToken)).get();
          // The write comes after an await, so it needs an action of its own.
          runInAction(() => state.set(parameters as Parameters | undefined));
        };
      },
    }),
    component: getInjectable({
      id: `${id}-component`,
      injectionToken: reactApplicationChildInjectionToken,
      instantiate: () => ClusterDialog,
    }),
  });
};
