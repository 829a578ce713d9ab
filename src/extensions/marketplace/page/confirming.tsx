/*
 * Asks the user to confirm something in the marketplace and answers with a boolean. Whoever opens
 * the modal passes a confirmation, whose texts fill the frame, and gets true from the confirming
 * button and false from any other way out. Where the confirmation names a version, its changelog
 * can be unfolded before deciding, and it is read only then.
 */
import { useEffect, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import {
  type MarkdownFile,
  readPublishedExtensionFilesInjectable,
} from "#extensions/package-files/contracts.ts";
import { ExtensionMarkdown } from "#extensions/package-files/page/contracts.ts";
import { ExpandMoreIcon, KeyboardArrowRightIcon } from "#ui/components/icons/named-icons.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import {
  getModalInjectableBunch,
  getModalKind,
  getModalOpenerInjectable,
  type ModalProps,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import { ConfirmationModal } from "#ui/components/modals/frame.tsx";
import { Button, Div, P } from "#ui/elements/elements.ts";
import type { NamedVersion } from "../versions-on-disk.ts";

/**
 * All that the modal shows comes from here; it looks up nothing but the changelog.
 */
export type Confirmation = {
  readonly title: string;
  /** Paragraphs stand apart by an empty line. */
  readonly message: string;
  readonly confirmLabel: string;
  /**
   * Passed on to the frame of the modal, and has no effect on the answer.
   */
  readonly destructive?: boolean;
  /** The version whose changes the user may want to read first. */
  readonly changesOf?: NamedVersion | undefined;
};

/**
 * Reads the files of a published version and shows its changelog.
 */
const Changes = ({ name, version }: NamedVersion) => {
  const read = useInject(readPublishedExtensionFilesInjectable);
  // Has three states: undefined while reading, "none" when there is nothing to show, and otherwise
  // the file.
  const [changelog, setChangelog] = useState<MarkdownFile | "none">();

  useEffect(() => {
    // Belongs to one run of the effect. If name or version change while a read is under way, the
    // cleanup sets it to false and the late answer is dropped instead of replacing the newer one.
    let isCurrent = true;
    // A failed read ends as "none" too, so the user sees the same sentence as for a package
    // without a changelog and can still decide.
    void read(name, version).then(
      (files) => isCurrent && setChangelog((files.isOk && files.value.changelog) || "none"),
    );

    return () => {
      isCurrent = false;
    };
  }, [read, name, version]);

  if (!changelog) {
    return <Spinner />;
  }

  return changelog === "none" ? (
    <P>Its makers have written down no changes.</P>
  ) : (
    <ExtensionMarkdown file={changelog} />
  );
};

/**
 * Changes is mounted only while this is open, so a user who never unfolds it causes no read.
 * Folding it drops the changelog, and opening it again calls for the files anew.
 */
const ExpandableChanges = (version: NamedVersion) => {
  const [isOpen, setIsOpen] = useState(false);
  const Arrow = isOpen ? ExpandMoreIcon : KeyboardArrowRightIcon;

  return (
    <>
      <Button
        aria-expanded={isOpen}
        $flex={{ verticalAlign: "center", gap: "xxs" }}
        $color={{ normal: "textDefault", hover: "textHighlight" }}
        $onClick={() => setIsOpen(!isOpen)}
      >
        <Arrow $size="m" />
        What has changed
      </Button>
      {isOpen && (
        <Div $style={{ maxHeight: 320 }} $overflow={{ y: "auto" }}>
          <Changes {...version} />
        </Div>
      )}
    </>
  );
};

/**
 * Ties the input and the answer together by type: one confirmation goes in, a boolean comes out.
 */
const modalKind = getModalKind<[confirmation: Confirmation], boolean>()("confirm-in-marketplace");

const ConfirmInMarketplace = ({ input: [confirmation] }: ModalProps<[Confirmation]>) => {
  const respond = useRespondFromModal(modalKind);
  const { title, message, confirmLabel, destructive, changesOf } = confirmation;

  // The message is split at empty lines, so "A\n\nB" becomes two paragraphs. Their text serves as
  // the key, which is why the paragraphs of one message need to differ.
  return (
    <ConfirmationModal
      title={title}
      confirmLabel={confirmLabel}
      destructive={destructive}
      onConfirm={() => respond(true)}
      onCancel={() => respond(false)}
    >
      <Div $flex={{ direction: "vertical", gap: "s" }} $font={{ lineHeight: "normal" }}>
        {message.split("\n\n").map((paragraph) => (
          <P key={paragraph} $font={{ forceWrap: true }}>
            {paragraph}
          </P>
        ))}
        {changesOf && <ExpandableChanges {...changesOf} />}
      </Div>
    </ConfirmationModal>
  );
};

export const confirmInMarketplaceModalBunch = getModalInjectableBunch({
  kind: modalKind,
  Component: ConfirmInMarketplace,
  // Closing the modal without pressing either button counts as a no.
  onClose: () => false,
  isForUserAlone: true,
});

/** Answers whether the user goes ahead. */
export const confirmInMarketplaceInjectable = getModalOpenerInjectable(modalKind);
