/*
 * Puts the kit's pieces together on one scrolling page and checks, in a real browser, that the
 * page does not grow wider than its window and that icons have a visible drawing. The page keeps
 * its state in its own hooks, so its controls can be tried by hand as well as measured. The first
 * test sets the window, then the theme, then renders, in that order, because it measures straight
 * after the render. The second leaves the page aside and renders icons one by one.
 */
import "@/styles/index.css";
import { cleanup, render } from "@testing-library/react";
import { Bell, BellOff, Plus, Trash2 } from "lucide-react";
import { type ReactNode, useState } from "react";
import { afterEach, describe, expect, it } from "vitest";
import { page } from "vitest/browser";
import { toast } from "@/platform/toast";
import { BUILTIN_THEMES, selectTheme } from "@/stores/theme";
import {
  APP_ICONS,
  APP_LOGO_URL,
  AVATAR_COLORS,
  AVATAR_SHAPES,
  Avatar,
  AvatarFallback,
  AvatarRoot,
  askConfirm,
  Badge,
  Button,
  CachedImage,
  Card,
  CardContent,
  CardDescription,
  CardFooter,
  CardHeader,
  CardTitle,
  Chip,
  classes,
  DefaultAvatarShape,
  Dialog,
  DialogContent,
  DialogDescription,
  DialogFooter,
  DialogHeader,
  DialogTitle,
  IconButton,
  type IconName,
  Input,
  Label,
  MaskIcon,
  Menu,
  MenuItem,
  PageHeader,
  SearchField,
  Select,
  SkeletonLoader,
  Slider,
  Spinner,
  Switch,
  TextArea,
  ToastHost,
} from ".";

/** The sizes at which screens draw the icons that are cut to their drawing. */
const SIZES: Partial<Record<IconName, readonly [number, number]>> = {
  back: [7, 13],
  chevron: [5, 10],
  share: [11, 12],
  checks: [17, 10],
  navChat: [28, 20],
  navWall: [21, 21],
  navSaved: [16, 21],
  navMusic: [17, 21],
  navSettings: [23, 23],
  navProfile: [21, 22],
};

/**
 * Each entry is both the classes of a swatch and the source of its caption: the text up to the
 * first space, less its first three characters, so "bg-accent-soft text-foreground" is captioned
 * "accent-soft". The background must therefore come first and start with "bg-". The whole string
 * is also the React key, so no entry may occur twice.
 */
const COLOURS = [
  "bg-primary text-primary-foreground",
  "bg-accent text-accent-foreground",
  "bg-accent-soft text-foreground",
  "bg-destructive text-destructive-foreground",
  "bg-success text-success-foreground",
  "bg-surface-3 text-foreground",
  "bg-surface-4 text-foreground",
  "bg-bubble-own text-bubble-own-foreground",
  "bg-bubble-in text-bubble-in-foreground",
  "bg-chat-canvas text-muted-foreground",
];

// not shown to users
const ROWS: Array<[id: string, name: string, text: string, time: string, count: number]> = [
  ["6", "Алиса Миронова", "Да, в семь", "18:32", 0],
  ["7", "Поездка в горы", "Глеб: палатку беру я, с вас котелок и хорошее настроение", "17:05", 12],
  ["8", "Новости района", "На набережной открыли каток", "вчера", 128],
];

/**
 * A titled block of the sheet. className goes last into classes, which lets the later of two
 * clashing utilities stand: the list's "p-2" replaces the "p-4" given here, while "flex" stays
 * because nothing in that list contradicts it. Callers can change the layout without repeating all
 * of it.
 */
function Part(props: { title: string; children: ReactNode; className?: string; isWide?: boolean }) {
  const { title, children, className, isWide = false } = props;
  // break-inside-avoid keeps a block whole where the sheet runs in two columns; without it a
  // heading could end one column and its plate begin the next. A block with isWide steps out of
  // the columns and takes the width of both.
  return (
    <section
      className={classes("mb-6 flex break-inside-avoid flex-col gap-2", isWide && "[column-span:all]")}
    >
      <h2 className="px-4 text-small font-medium text-muted-foreground">{title}</h2>
      <div className={classes("plate flex flex-wrap items-center gap-3 p-4", className)}>{children}</div>
    </section>
  );
}

/** Every piece of the kit on one page, to be looked at and tried. */
function KitSheet({ picture }: { picture: string }) {
  // Shared by two switches. The second shows the opposite and stores the opposite of what it is
  // told: turning it on calls setOn(false), which turns the first off. So exactly one of the two
  // is on.
  const [isOn, setOn] = useState(true);
  const [share, setShare] = useState(40);
  // Has to equal the value of one of the options below, "bell" or "drop"; another string would
  // leave the select without a matching option.
  const [voice, setVoice] = useState("bell");
  // Set to true by a button on the sheet, and to false by the cancel button or by the dialog
  // itself through onOpenChange. The confirming button leaves it alone and raises a toast, which
  // can then be seen with the dialog open.
  const [isDialogOpen, setDialogOpen] = useState(false);
  // Written from two places, the outcome of askConfirm and the action of the error toast, and
  // shown in the output element. The later write replaces the earlier one.
  const [answer, setAnswer] = useState("");
  const [search, setSearch] = useState("");
  // Holds the caption of the chosen chip, as the chips are told apart by caption. The first value
  // must match one of the three names letter for letter, or no chip would start out chosen.
  const [filter, setFilter] = useState("Все");
  // Avatar shapes and colours are paired by index, so AVATAR_COLORS needs an entry for each one in
  // AVATAR_SHAPES. The icons come from the keys of APP_ICONS, so a new icon shows up by itself, at
  // 22 unless SIZES has a pair for it.
  return (
    <div className="relative flex h-full flex-col bg-background">
      <ToastHost />
      <PageHeader
        title="Все детали интерфейса"
        right={
          <Menu
            trigger={
              <IconButton label="Ещё" variant="pill" className="h-[31px] w-[37px]">
                <MaskIcon name="actMore" size={20} />
              </IconButton>
            }
          >
            <MenuItem icon={<MaskIcon name="pencil" size={19} />}>Изменить</MenuItem>
            <MenuItem icon={<BellOff size={19} />}>Выключить уведомления</MenuItem>
            <MenuItem icon={<MaskIcon name="rowCopy" size={19} />} disabled>
              Скопировать ссылку
            </MenuItem>
            <MenuItem icon={<Trash2 size={19} />} danger>
              Удалить чат
            </MenuItem>
          </Menu>
        }
      />
      <main className="under-header min-h-0 flex-1 overflow-y-auto" data-sheet>
        <div className="mx-auto max-w-[1080px] gap-6 p-4 wide:columns-2">
          <Part title="Список" className="flex-col flex-nowrap items-stretch gap-0 p-2">
            <SearchField value={search} onValueChange={setSearch} className="m-1 mb-2" />
            <div className="m-1 mb-2 flex gap-2 overflow-x-clip">
              {["Все", "Непрочитанные", "Каналы"].map((name) => (
                <Chip key={name} chosen={name === filter} onClick={() => setFilter(name)}>
                  {name}
                </Chip>
              ))}
            </div>
            {ROWS.map(([id, name, text, time, count]) => (
              <button
                key={id}
                type="button"
                className="press focus-inside flex items-center gap-3 rounded-bubble p-2 text-left hover:bg-surface-3"
              >
                <Avatar id={id} avatarUrl={id === "6" ? picture : null} className="size-12" />
                <span className="min-w-0 flex-1">
                  <span className="flex items-baseline gap-2">
                    <span className="truncate text-row font-semibold">{name}</span>
                    <span className="figures ml-auto text-small text-muted-foreground">{time}</span>
                  </span>
                  <span className="flex items-center gap-2">
                    <span className="flex-1 truncate text-row text-muted-foreground">{text}</span>
                    {count > 0 && <Badge quiet={id === "8"}>{count}</Badge>}
                  </span>
                </span>
              </button>
            ))}
          </Part>
          <Part title="Переписка" className="flex-col flex-nowrap items-stretch gap-2 bg-chat-canvas">
            <p className="max-w-[80%] self-start rounded-bubble rounded-bl-bubble-tail bg-bubble-in px-3.5 py-2 text-body text-bubble-in-foreground">
              Встретимся завтра у входа в парк?
              <span className="figures ml-2 text-tiny font-medium">18:31</span>
            </p>
            <p className="max-w-[80%] self-end rounded-bubble rounded-br-bubble-tail bg-bubble-own px-3.5 py-2 text-body text-bubble-own-foreground">
              Да, в семь
              <span className="figures ml-2 inline-flex items-center gap-1 text-tiny font-medium opacity-70">
                18:32 <MaskIcon name="checks" size={[15, 9]} />
              </span>
            </p>
          </Part>
          <Part title="Буквы" className="flex-col flex-nowrap items-start gap-2">
            <p className="text-large font-bold">Крупный 22 · Профиль</p>
            <p className="text-title font-semibold">Заголовок 17 · Настройки</p>
            <p className="text-body">Сообщение 16: встретимся завтра у входа в парк?</p>
            <p className="text-row font-semibold">Имя в списке 15</p>
            <p className="text-row text-muted-foreground">Превью сообщения 15, вторичным цветом</p>
            <p className="text-small text-muted-foreground">Подсказка 13</p>
            <p className="figures text-tiny font-medium">Время 11 · 09:41</p>
          </Part>
          <Part title="Цвета" className="grid grid-cols-2 gap-2">
            {COLOURS.map((colour) => (
              <span
                key={colour}
                className={classes("rounded-[12px] px-3 py-2.5 text-small font-medium", colour)}
              >
                {colour.split(" ")[0]?.slice(3)}
              </span>
            ))}
          </Part>
          <Part title="Кнопки">
            <Button>Продолжить</Button>
            <Button variant="secondary">Позже</Button>
            <Button variant="ghost">Пропустить</Button>
            <Button variant="destructive">Удалить</Button>
            <Button disabled>Нельзя</Button>
            <Button variant="secondary" disabled>
              Нельзя
            </Button>
            <Button busy>Сохранить</Button>
            <Button size="small">Подписаться</Button>
            <Button size="small" variant="secondary">
              Вы подписаны
            </Button>
            <IconButton label="Создать" variant="primary">
              <Plus size={22} />
            </IconButton>
            <IconButton label="Поиск" variant="pill">
              <MaskIcon name="search" size={20} />
            </IconButton>
            <IconButton label="Звук">
              <Bell size={20} />
            </IconButton>
            <IconButton label="Звук выключен" disabled>
              <BellOff size={20} />
            </IconButton>
            <Spinner />
          </Part>
          <Part title="Поля" className="flex-col flex-nowrap items-stretch">
            <Label htmlFor="kit-name">Имя пользователя</Label>
            <Input id="kit-name" placeholder="Например, alisa" />
            <Input defaultValue="alisa" aria-label="Заполненное поле" />
            <Input defaultValue="такое имя занято" aria-invalid aria-label="Поле с ошибкой" />
            <Label htmlFor="kit-off">Недоступное поле</Label>
            <Input id="kit-off" disabled defaultValue="нельзя изменить" />
            <TextArea aria-label="О себе" placeholder="О себе" />
            <div className="flex items-center justify-between">
              <span id="kit-switch">Уведомления</span>
              <Switch checked={isOn} onCheckedChange={setOn} aria-labelledby="kit-switch" />
            </div>
            <div className="flex items-center justify-between">
              <span id="kit-switch-2">Звук отправки</span>
              <Switch checked={!isOn} onCheckedChange={(on) => setOn(!on)} aria-labelledby="kit-switch-2" />
            </div>
            <Slider value={share} onValueChange={setShare} aria-label="Громкость" />
            <Select value={voice} onValueChange={setVoice} aria-label="Звук">
              <option value="bell">Колокольчик</option>
              <option value="drop">Капля</option>
            </Select>
          </Part>
          <Part title="Люди и чаты">
            {AVATAR_SHAPES.map((shape, at) => (
              <span key={shape} className="block size-12 overflow-hidden rounded-pill bg-surface-4">
                <DefaultAvatarShape shape={shape} color={AVATAR_COLORS[at]!} />
              </span>
            ))}
            <Avatar id="42" className="size-12" />
            <Avatar id="abc" />
            <Avatar id="1" avatarUrl={picture} className="size-12" />
            <Avatar id="1" avatarUrl={picture} />
            <AvatarRoot>
              <AvatarFallback>АЛ</AvatarFallback>
            </AvatarRoot>
            <img src={APP_LOGO_URL} alt="OVK" className="size-16" />
          </Part>
          <Part title="Пока загружается">
            <SkeletonLoader className="h-[150px] w-[200px] rounded-card" />
            <SkeletonLoader className="size-12 rounded-avatar" />
            <SkeletonLoader className="h-[30px] w-32 rounded-pill" />
            <CachedImage src={picture} alt="Картинка" className="size-24 rounded-bubble" />
          </Part>
          <Card className="mb-6 break-inside-avoid">
            <CardHeader>
              <CardTitle>Вход в аккаунт</CardTitle>
              <CardDescription>Логин и пароль знаете только вы.</CardDescription>
            </CardHeader>
            <CardContent className="flex flex-col gap-3">
              <Input placeholder="Логин" aria-label="Логин" />
              <Input placeholder="Пароль" type="password" aria-label="Пароль" />
            </CardContent>
            <CardFooter>
              <Button className="flex-1">Войти</Button>
            </CardFooter>
          </Card>
          <Part title="Сообщения поверх экрана">
            <Button variant="secondary" onClick={() => setDialogOpen(true)}>
              Диалог
            </Button>
            <Button
              variant="secondary"
              onClick={async () => {
                const question = "Удалить плейлист «Утро»? Сама музыка в переписке останется.";
                // Nothing is written until the question is answered. A yes resolves to true and
                // gives the first word; the cancel button and Escape resolve to false and give the
                // second.
                setAnswer((await askConfirm(question, { ok: "Удалить" })) ? "подтверждено" : "отменено");
              }}
            >
              Вопрос
            </Button>
            <Button
              variant="secondary"
              onClick={() => {
                toast("Скопировано");
                toast.success("Файл сохранён", { description: "Документы / OVK" });
                // The action runs after this handler has returned; setAnswer still works then,
                // since React keeps the same setter for the life of the component.
                toast.error("Не удалось отправить", {
                  action: { label: "Повторить", onClick: () => setAnswer("ещё раз") },
                });
                toast.loading("Загрузка…", { id: "load" });
              }}
            >
              Уведомления
            </Button>
            <output>{answer}</output>
          </Part>
          <Part title="Значки" isWide className="grid grid-cols-6 gap-x-2 gap-y-4 wide:grid-cols-14">
            {(Object.keys(APP_ICONS) as IconName[]).map((name) => (
              <span key={name} title={name} className="grid h-7 place-items-center text-ink">
                <MaskIcon name={name} size={SIZES[name] ?? 22} />
              </span>
            ))}
          </Part>
        </div>
      </main>
      <Dialog open={isDialogOpen} onOpenChange={setDialogOpen}>
        <DialogContent>
          <DialogHeader>
            <DialogTitle>Новая группа</DialogTitle>
            <DialogDescription>Участников можно добавить и потом.</DialogDescription>
          </DialogHeader>
          <div className="flex flex-col gap-2">
            <Label htmlFor="kit-group">Название</Label>
            <Input id="kit-group" placeholder="Поездка в горы" />
          </div>
          <DialogFooter>
            <Button variant="secondary" onClick={() => setDialogOpen(false)}>
              Отмена
            </Button>
            <Button onClick={() => toast.success("Группа создана")}>Создать</Button>
          </DialogFooter>
        </DialogContent>
      </Dialog>
    </div>
  );
}

const PICTURE = "data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7";

// Left mounted, the sheets of the five cases would pile up in one document, with ids such as
// "kit-name" occurring more than once.
afterEach(cleanup);

describe("the sheet of all pieces", () => {
  // Each row gives a theme id and a window in pixels. Both mint themes are tried narrow and wide,
  // light only narrow. The values also fill the test's name, in this order.
  it.each([
    ["mint", 390, 844],
    ["mint", 1280, 800],
    ["mint-dark", 390, 844],
    ["mint-dark", 1280, 800],
    ["light", 390, 844],
  ])("fits the page in %s at %i × %i", async (theme, width, height) => {
    // Awaited before the render, so the first layout already has the size under test and no resize
    // has to settle before measuring.
    await page.viewport(width, height);
    // The id must be one of BUILTIN_THEMES: find gives undefined for a misspelt one, and the
    // exclamation mark hides that from the type checker without a check at run time.
    selectTheme(BUILTIN_THEMES.find(({ id }) => id === theme)!, false);
    const { container } = render(<KitSheet picture={PICTURE} />);
    // data-sheet marks the scrolling main element. It is the box to measure, as its overflow does
    // not reach the document: with overflow-y set to auto, CSS treats overflow-x as auto too.
    const sheet = container.querySelector("[data-sheet]")!;
    // scrollWidth exceeds clientWidth as soon as something sticks out on the right: content
    // reaching to 410 in a box of 390 gives 410 against 390. Comparing with clientWidth and not
    // with the window's width leaves a vertical scrollbar out of account. The row of chips clips
    // its own overflow, so chips beyond its edge do not count here.
    expect(sheet.scrollWidth).toBe(sheet.clientWidth);
  });

  it("has a drawing for every icon", () => {
    const names = Object.keys(APP_ICONS) as IconName[];
    // The exact count makes adding or removing an icon a change in two places, and it keeps an
    // empty list from passing by giving the loop nothing to check.
    expect(names).toHaveLength(56);
    for (const name of names) {
      // No size is passed, as none is needed: getBBox answers in the drawing's own units, whatever
      // size the icon is shown at.
      const { container, unmount } = render(<MaskIcon name={name} />);
      const { width, height } = container.querySelector("path")!.getBBox();
      expect(width + height, name).toBeGreaterThan(5);
      // cleanup runs only after the whole test, so each icon is taken down here before the next is
      // rendered.
      unmount();
    }
  });
});
