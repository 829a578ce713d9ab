import { getInjectableComponent2 } from "#core/container/components/injectable-component.tsx";
import { BrowserLink } from "#ui/components/links/links.tsx";
import {
  getModalInjectableBunch,
  getModalKind,
  getModalOpenerInjectable,
  type ModalProps,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { P } from "#ui/elements/elements.ts";
import { npmDownloadPage } from "../contracts.ts";
import { NpmMissing } from "./contracts.ts";

export const npmMissingText = getInjectableComponent2({
  id: "npm-missing-text",
  injectionToken: NpmMissing,
  Component: ({ toDo }: { readonly toDo: string }) => (
    <P $font={{ lineHeight: "normal", forceWrap: true }}>
      Ostrel found no npm on your PATH, and needs it to {toDo}. It comes with Node.js:{" "}
      <BrowserLink to={npmDownloadPage}>get Node.js</BrowserLink>. Ostrel notices once it is there.
    </P>
  ),
});

const npmMissingModalKind = getModalKind<[toDo: string]>()("npm-missing");

const NpmMissingModal = ({ input: [toDo] }: ModalProps<[toDo: string]>) => {
  const close = useRespondFromModal(npmMissingModalKind);

  return (
    <TitledModal title="npm is missing" closeLabel="Close" onClose={() => close()}>
      <NpmMissing toDo={toDo} />
    </TitledModal>
  );
};

export const npmMissingModalBunch = getModalInjectableBunch({
  kind: npmMissingModalKind,
  Component: NpmMissingModal,
  // There is nothing to choose, so closing gives no answer.
  onClose: () => undefined,
});

export const tellThatNpmIsMissingInjectable = getModalOpenerInjectable(npmMissingModalKind);
