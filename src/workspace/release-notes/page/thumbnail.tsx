/*
 * Shows the picture of a release note as a button and, after a click, enlarged over the whole
 * window. The thumbnail owns the one piece of state, whether it is enlarged, and mounts the
 * lightbox only while that is so. The lightbox reports back through `close`, on a click or on
 * Escape.
 */
import { useEffect, useState } from "react";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { addWindowEventListener } from "#core/utilities/page/event-listeners.ts";
import { CloseIcon, FullscreenIcon } from "#ui/components/icons/named-icons.tsx";
import { FullScreenModal } from "#ui/components/modals/modal.tsx";
import { Button } from "#ui/elements/elements.ts";
import type { ReleaseNoteImage } from "../contracts.ts";

type Props = { readonly image: ReleaseNoteImage; readonly header: string };

/**
 * A `.webm` plays as a silent loop, since browsers tend to block videos that start by themselves
 * with sound. A video has no `alt`, so its text goes into `aria-label`.
 */
const Picture = ({ source, alternativeText }: ReleaseNoteImage) =>
  source.endsWith(".webm") ? (
    <video src={source} aria-label={alternativeText} autoPlay loop muted />
  ) : (
    <img src={source} alt={alternativeText} />
  );

const Lightbox = ({ image, header, close }: Props & { readonly close: () => void }) => {
  // Listens on the window, so Escape works wherever the focus is. The thumbnail passes a new
  // `close` with each render, and the effect then swaps the listener for one that calls the new
  // function.
  useEffect(() => {
    const stop = addWindowEventListener("keydown", ({ key }) => {
      if (key === "Escape") {
        close();
      }
    });

    return () => {
      stop();
    };
  }, [close]);

  // The button has no handler of its own: its click bubbles up to the modal, where a click
  // anywhere closes.
  return (
    <FullScreenModal show className="ReleaseNoteLightbox" onClick={close}>
      <Button aria-label="Close" className="close">
        <CloseIcon $size="xl" />
      </Button>
      <figure>
        <figcaption>{header}</figcaption>
        <Picture {...image} />
      </figure>
    </FullScreenModal>
  );
};

/** A picture as wide as the text, which a click enlarges. */
export const ReleaseNoteThumbnail = ({ image, header }: Props) => {
  const [isEnlarged, setIsEnlarged] = useState(false);

  // The lightbox is a sibling of the button and not its child. Inside it, the click that closes
  // would bubble on to the button and enlarge the picture again.
  return (
    <>
      <Button
        className="ReleaseNoteThumbnail"
        aria-label={`Enlarge the picture of "${header}"`}
        $onClick={() => setIsEnlarged(true)}
      >
        <Picture {...image} />
        <FullscreenIcon $size="l" />
      </Button>
      {isEnlarged && <Lightbox image={image} header={header} close={() => setIsEnlarged(false)} />}
    </>
  );
};

/**
 * The 80px taken off the height leave room for the caption of 48px: in a window 1000px high, a
 * picture gets at most 950 - 80 = 870px.
 */
export const thumbnailStylesheet = asStylesheet({
  id: "workspace/release-notes/thumbnail",
  css: `
.ReleaseNoteThumbnail {
  position: relative;
  width: 100%;
  cursor: pointer;

  :is(img, video) {
    display: block;
    width: 100%;
    border: 1px solid var(--grey60);
    border-radius: 4px;
  }

  > .Icon {
    position: absolute;
    top: 8px;
    right: 8px;
    border-radius: 2px;
    background: rgb(0 0 0 / 0.7);
    color: white;
    opacity: 0.5;
    transition: opacity 0.15s;
  }

  &:hover > .Icon { opacity: 1; }
}

.ReleaseNoteLightbox {
  cursor: zoom-out;

  .close { position: absolute; top: 12px; right: 12px; color: white; }
  figcaption { height: 48px; color: white; font-size: 24px; font-weight: 600; text-align: center; }

  :is(img, video) {
    max-width: 95vw;
    max-height: calc(95vh - 80px);
    box-shadow: 0 16px 48px rgb(0 0 0 / 0.6);
  }
}
`,
});
