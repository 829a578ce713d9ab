/*
 * Lets the user pick an image or a colour through the browser's own pickers, opened from input
 * elements made for the purpose, and stores the choice in the cluster's appearance. An image is
 * first cut to a small square and turned into a data URL. The choices are kept once per cluster
 * id.
 */
import { computed } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import {
  clearClusterAppearanceInjectionToken,
  clusterAppearanceColourInjectionToken,
  clusterAppearanceStateInjectionToken,
  setClusterAppearanceColourInjectionToken,
  setClusterAppearanceImageInjectionToken,
} from "#kube/clusters/appearance/contracts.ts";
import { iconChoicesInjectionToken } from "./contracts.ts";

/** In pixels. Every window keeps the image, so it is no larger than icons are drawn. */
const iconSize = 96;

const readAsDataUrl = (file: File) =>
  new Promise<string>((resolve, reject) => {
    // The handlers are set before the reading starts, and turn the reader's events into a promise.
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });

/** The middle of a picture, as the source of an image. */
const toIcon = async (file: File): Promise<string> => {
  const image = new Image();
  image.src = await readAsDataUrl(file);
  // Drawing needs a decoded picture. For a file that is no image this rejects, which `upload`
  // turns into a notification.
  await image.decode();

  const canvas = Object.assign(document.createElement("canvas"), {
    width: iconSize,
    height: iconSize,
  });
  // The shorter side fills the square and the longer one is cut evenly. A picture of 400 by 200
  // gets the scale 96 / 200 = 0.48, so it is drawn at 192 by 96 from x = -48, which cuts 48 pixels
  // from each side.
  const scale = iconSize / Math.min(image.width, image.height);
  const [width, height] = [image.width * scale, image.height * scale];
  canvas
    .getContext("2d")
    ?.drawImage(image, (iconSize - width) / 2, (iconSize - height) / 2, width, height);

  return canvas.toDataURL();
};

/**
 * A colour input accepts only the form "#rrggbb". A canvas context rewrites the colours it is
 * given, so "red" is read back as "#ff0000".
 */
const toHexadecimal = (colour: string) => {
  const context = new OffscreenCanvas(1, 1).getContext("2d");

  return context ? String(Object.assign(context, { fillStyle: colour }).fillStyle) : colour;
};

export const iconChoicesInjectable = getInjectable({
  id: "cluster-icon-choices",
  injectionToken: iconChoicesInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const appearance = di.inject(clusterAppearanceStateInjectionToken, clusterId);
    const colour = di.inject(clusterAppearanceColourInjectionToken, clusterId);
    const setColour = di.inject(setClusterAppearanceColourInjectionToken, clusterId);
    const setImage = di.inject(setClusterAppearanceImageInjectionToken, clusterId);

    return {
      isChosen: computed(() => appearance.get() !== undefined),
      reset: di.inject(clearClusterAppearanceInjectionToken, clusterId),

      upload: () => {
        const input = Object.assign(document.createElement("input"), {
          type: "file",
          accept: "image/*",
        });

        input.onchange = async () => {
          // Without a file nothing is stored and nothing is reported.
          const [file] = input.files ?? [];

          try {
            if (file) {
              setImage(await toIcon(file));
            }
          } catch {
            const [showError] = di.injectMany(showErrorNotificationInjectionToken);
            showError?.(`"${file?.name}" is no image that Ostrel can read.`);
          }
        };
        input.click();
      },

      pickColour: ({ x, y }) => {
        const input = Object.assign(document.createElement("input"), {
          type: "color",
          value: toHexadecimal(colour.get()),
        });
        // The picker opens at its input, so the input sits invisibly at the cursor.
        Object.assign(input.style, {
          position: "fixed",
          left: `${x}px`,
          top: `${y}px`,
          width: "0",
          height: "0",
          opacity: "0",
        });
        // This event fires while the user is still trying colours, so the icon changes along with
        // the picker.
        input.oninput = () => setColour(input.value);
        // The picker has closed.
        window.addEventListener("focus", () => input.remove(), { once: true });
        // The input has to be in the page, with its position set, before the picker opens.
        document.body.append(input);
        // Browsers allow this only shortly after a user's action, so it has to run straight from
        // the click.
        input.showPicker();
      },
    };
  },
});
