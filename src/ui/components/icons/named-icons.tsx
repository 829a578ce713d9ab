/*
 * Makes components out of icon names, so that a component can be handed over where no element
 * exists yet. Two factories each keep a name and return a component that passes its props on to
 * Icon together with that name. From there a Material name ends up in an attribute that the
 * stylesheet shows as a glyph, and an image name is looked up among the images and inserted as
 * SVG. The constants are made once, when the module loads, and only the spinner is written out,
 * because it also adds a class.
 */
import type { ComponentProps, ReactElement } from "react";
import { cssNames } from "#core/utilities/texts/css-names.ts";
import { Icon } from "./icon.tsx";
import type { ImageName } from "./images.ts";

// Icons as components, for props that take one: `<PlainButton Icon={EditIcon}>`. They take the props of
// elements, `$size` first of all.

export type NamedIconProps = Omit<
  ComponentProps<typeof Icon>,
  "material" | "svg" | "size" | "smallest" | "small" | "big"
>;

/**
 * What a prop that takes an icon can rely on: a plain function of the shared props that gives back
 * an element, never null. Whether a glyph or an image is behind it doesn't show in the type, so
 * the two can be exchanged.
 */
export type NamedIcon = (props: NamedIconProps) => ReactElement;

/**
 * Call it at module level, as below. Each call returns a new function, which React treats as a
 * different component, so a call during rendering would mount the icon anew every time. The name
 * comes after the spread props and therefore wins over a material that slips past the types. It is
 * a plain string, so the compiler doesn't notice a misspelt one.
 */
export const getMaterialIcon =
  (material: string): NamedIcon =>
  (props) => <Icon {...props} material={material} />;

/**
 * Works like getMaterialIcon, but its parameter is narrower than the svg prop of Icon: only keys
 * of images compile, so a constant made here can't name an image that doesn't exist.
 */
export const getImageIcon =
  (svg: ImageName): NamedIcon =>
  (props) => <Icon {...props} svg={svg} />;

export const AddIcon = getMaterialIcon("add");
export const ArrowBackIcon = getMaterialIcon("arrow_back");
export const ArrowCircleUpIcon = getMaterialIcon("arrow_circle_up");
export const ArrowDownwardIcon = getMaterialIcon("arrow_downward");
export const ArrowDropDownIcon = getMaterialIcon("arrow_drop_down");
export const ArrowDropUpIcon = getMaterialIcon("arrow_drop_up");
export const ArrowForwardIcon = getMaterialIcon("arrow_forward");
/**
 * The string picks the glyph, not the name of the constant: here the two differ, as they do for
 * DrillDownIcon, MedalIcon and SplitScreenIcon.
 */
export const ArrowOutwardIcon = getMaterialIcon("north_east");
export const ArrowUpwardIcon = getMaterialIcon("arrow_upward");
/**
 * Stands still; SpinnerIcon shows the same glyph turning.
 */
export const AutoRenewIcon = getMaterialIcon("autorenew");
export const CalendarMonthIcon = getMaterialIcon("calendar_month");
export const CheckIcon = getMaterialIcon("check");
export const ChevronRightIcon = getMaterialIcon("chevron_right");
export const ClearIcon = getMaterialIcon("clear");
export const CloseIcon = getMaterialIcon("close");
export const CloudIcon = getMaterialIcon("cloud");
export const ComputerIcon = getMaterialIcon("computer");
export const ContentCopyIcon = getMaterialIcon("content_copy");
export const DeleteIcon = getMaterialIcon("delete");
export const DeleteOutlineIcon = getMaterialIcon("delete_outline");
export const DeleteSweepIcon = getMaterialIcon("delete_sweep");
export const DownloadIcon = getMaterialIcon("download");
export const DrillDownIcon = getMaterialIcon("subdirectory_arrow_right");
export const EditIcon = getMaterialIcon("edit");
export const ErrorOutlineIcon = getMaterialIcon("error_outline");
export const ExpandLessIcon = getMaterialIcon("expand_less");
export const ExpandMoreIcon = getMaterialIcon("expand_more");
export const ExtensionIcon = getMaterialIcon("extension");
export const FeedbackIcon = getMaterialIcon("feedback");
export const FileDownloadIcon = getMaterialIcon("file_download");
export const FilterAltIcon = getMaterialIcon("filter_alt");
export const FilterListIcon = getMaterialIcon("filter_list");
export const FolderIcon = getMaterialIcon("folder");
export const FolderOpenIcon = getMaterialIcon("folder_open");
export const FullscreenIcon = getMaterialIcon("fullscreen");
export const FullscreenExitIcon = getMaterialIcon("fullscreen_exit");
export const HelpOutlineIcon = getMaterialIcon("help_outline");
export const HomeIcon = getMaterialIcon("home");
export const InfoIcon = getMaterialIcon("info");
export const InsertDriveFileIcon = getMaterialIcon("insert_drive_file");
export const KeyboardArrowDownIcon = getMaterialIcon("keyboard_arrow_down");
export const KeyboardArrowRightIcon = getMaterialIcon("keyboard_arrow_right");
export const KeyboardReturnIcon = getMaterialIcon("keyboard_return");
export const LinkIcon = getMaterialIcon("link");
export const LockResetIcon = getMaterialIcon("lock_reset");
export const LooksOneIcon = getMaterialIcon("looks_one");
export const MedalIcon = getMaterialIcon("military_tech");
export const MemoryIcon = getMaterialIcon("memory");
export const MenuIcon = getMaterialIcon("menu");
export const MoreVerticalIcon = getMaterialIcon("more_vert");
export const NotificationsIcon = getMaterialIcon("notifications");
export const OpenInBrowserIcon = getMaterialIcon("open_in_browser");
export const OpenInNewIcon = getMaterialIcon("open_in_new");
export const OpenWithIcon = getMaterialIcon("open_with");
export const PaidIcon = getMaterialIcon("paid");
export const PauseCircleIcon = getMaterialIcon("pause_circle");
export const PlayCircleIcon = getMaterialIcon("play_circle");
export const PlayCircleOutlineIcon = getMaterialIcon("play_circle_outline");
export const PowerSettingsNewIcon = getMaterialIcon("power_settings_new");
export const PushPinIcon = getMaterialIcon("push_pin");
export const RefreshIcon = getMaterialIcon("refresh");
export const RemoveIcon = getMaterialIcon("remove");
export const SaveIcon = getMaterialIcon("save");
export const ScheduleIcon = getMaterialIcon("schedule");
export const SearchIcon = getMaterialIcon("search");
export const SettingsIcon = getMaterialIcon("settings");
export const ShareIcon = getMaterialIcon("share");
export const SplitScreenIcon = getMaterialIcon("vertical_split");
export const StarIcon = getMaterialIcon("star");
export const StarOutlineIcon = getMaterialIcon("star_outline");
export const StopIcon = getMaterialIcon("stop");
export const StorageIcon = getMaterialIcon("storage");
export const SubjectIcon = getMaterialIcon("subject");
export const TerminalIcon = getMaterialIcon("terminal");
export const VisibilityIcon = getMaterialIcon("visibility");
export const VisibilityOffIcon = getMaterialIcon("visibility_off");
export const VpnLockIcon = getMaterialIcon("vpn_lock");
export const WarningIcon = getMaterialIcon("warning");
export const WrapTextIcon = getMaterialIcon("wrap_text");
export const ZoomOutIcon = getMaterialIcon("zoom_out");

export const AzureIcon = getImageIcon("azure");
export const CaseSensitiveIcon = getImageIcon("case-sensitive");
export const GitHubIcon = getImageIcon("github");
export const KubernetesTillerCrestIcon = getImageIcon("tiller-crest");
export const NpmIcon = getImageIcon("npm");
export const RegexIcon = getImageIcon("regex");
/**
 * Moves without the spinning class, since each of the 15 bars in the image fades by its own SVG
 * animation.
 */
export const SpinnerBarsIcon = getImageIcon("spinner-bars");

/**
 * Takes className out of the props so that a caller's class joins spinning instead of replacing
 * it. The icon stylesheet ties that class to an endless turn of one second, so the glyph stands
 * still if either side renames it.
 */
export const SpinnerIcon: NamedIcon = ({ className, ...props }) => (
  <Icon {...props} material="autorenew" className={cssNames("spinning", className)} />
);
