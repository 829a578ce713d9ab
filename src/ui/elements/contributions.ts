import type { Ref } from "react";
import { chainHandlers } from "./chain-handlers.ts";
import type { Props, WrapperProps } from "./plugin.ts";

/** The additions of wrappers to an element. They render before it does, the outermost first. */
export type Contributions = Pick<WrapperProps, "contributeProps" | "contributeRef"> & {
  /** Begins anew, for a rendering of the element. */
  readonly begin: (props: Props, refs: readonly Ref<HTMLElement>[]) => void;
  /** Ends it: wrappers that render again by themselves would add what is there already. */
  readonly end: () => { readonly props: Props; readonly refs: readonly Ref<HTMLElement>[] };
};

export const createContributions = (): Contributions => {
  let props: Props = {};
  let refs: Ref<HTMLElement>[] = [];
  let isOpen = false;

  return {
    begin: (ownProps, ownRefs) => {
      props = ownProps;
      refs = [...ownRefs];
      isOpen = true;
    },
    contributeProps: (contributed) => {
      if (isOpen) {
        props = { ...props, ...chainHandlers(props, contributed) };
      }
    },
    contributeRef: (ref) => {
      if (isOpen) {
        refs.push(ref);
      }
    },
    end: () => {
      isOpen = false;

      return { props, refs };
    },
  };
};
