/*
 * Lets the user pick one of his local extensions and starts publishing it. The opener shows a
 * modal whose list is read reactively from the records of all installed extensions, reduced to the
 * local ones that bring a publish function. Picking one closes the modal and calls that function.
 * The modal kind ties the opener, the frame and the list together, so all of them have to use the
 * same one.
 */
import { observer } from "mobx-react";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import {
  combineInstalledExtensionRecords,
  installedExtensionRecordsInjectionToken,
} from "#extensions/installed/contracts.ts";
import { ExtensionSourceIcon } from "#extensions/package-files/page/contracts.ts";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import {
  getModalInjectableBunch,
  getModalKind,
  getModalOpenerInjectable,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { Button, Div, P, Span } from "#ui/elements/elements.ts";
import { browseViewOrigin } from "./filters.ts";

/** All installed extensions, wherever they come from. */
export const allInstalledExtensionRecordsInjectable = make(
  "all-installed-extension-records",
  (di) => combineInstalledExtensionRecords(di.injectMany(installedExtensionRecordsInjectionToken)),
);

/**
 * Carries neither parameters nor a typed answer: the modal only closes, and the choice takes
 * effect through the record's own publish function.
 */
const modalKind = getModalKind()("publish-local-extension");

/**
 * An injectable component of its own, so that the frame and the explanation around it don't depend
 * on the records being there.
 */
export const Choice = getInjectableComponent({
  id: "choice-of-extension-to-publish",
  PlaceholderComponent: () => <Spinner />,
  Component: observer(() => {
    const respond = useRespondFromModal(modalKind);
    // Both conditions are needed: a local extension without a publish function is left out, and so
    // is one of another origin that has such a function.
    const records = useInject(allInstalledExtensionRecordsInjectable)
      .get()
      .filter(({ origin, publish }) => origin === "Local" && publish);

    // A record without a title shows its name, and one without a version shows no version: name
    // "pod-notes" and version "1.2.0" give "pod-notes" and "v1.2.0".
    return records.length === 0 ? (
      <P>You have no local extension that can be published.</P>
    ) : (
      records.map(({ id, name, title = name, version, directoryPath, publish }) => (
        <Button
          key={id}
          $flex={{ verticalAlign: "center", gap: "s" }}
          $padding="xs"
          $border={{ radius: "m" }}
          $backgroundColor={{ hover: "optionHover" }}
          $onClick={() => {
            // Closes the modal before publishing starts, so the modal doesn't stay open for as
            // long as publishing takes.
            respond();
            // The filter has left only records with a publish function, but their type still has
            // it as optional, hence the "?.". The result isn't awaited, as the modal has been
            // answered by then.
            void publish?.(browseViewOrigin);
          }}
        >
          <ExtensionSourceIcon
            source={directoryPath === undefined ? undefined : { directoryPath }}
            $size="3xl"
          />
          <Span $color="textHighlight">{title}</Span>
          {version && `v${version}`}
        </Button>
      ))
    );
  }),
});

const PublishLocalExtensionModal = () => {
  const respond = useRespondFromModal(modalKind);

  return (
    <TitledModal
      title="Publish local extension in Marketplace"
      width={80}
      closeLabel="Close"
      onClose={() => respond()}
      $flex={{ direction: "vertical", gap: "m" }}
      $font={{ lineHeight: "normal" }}
    >
      <P>
        Pick one of your local extensions to publish to npm. Once published, it is listed here in
        the marketplace for everyone. A version that is on npm already cannot be published again:
        raise the version in its package.json first.
      </P>
      <Div $flex={{ direction: "vertical" }}>
        <Choice />
      </Div>
    </TitledModal>
  );
};

export const publishLocalExtensionModalBunch = getModalInjectableBunch({
  kind: modalKind,
  Component: PublishLocalExtensionModal,
  // Closing without a choice answers with undefined, as respond() without an argument does.
  onClose: () => undefined,
});

export const openPublishLocalExtensionModalInjectable = getModalOpenerInjectable(modalKind);
