/*
 * Fills the tables of hashtags, follows, interests and interest categories from word lists. The
 * tags go in first, because a follow is stored by the tag's id and looking up an unknown name
 * throws. The members must exist before that, as creators and as followers. Named members follow
 * the lists written for them; the neighbours' follows are computed from their numbers, so each new
 * community gets the same ones.
 */
import type { Category } from '../../src/records/common.ts';
import { folded } from '../../src/text/folded.ts';
import { ago, memberNamed } from './seed.ts';
import type { Seed } from './seed.ts';

/**
 * Without the trim, a list that begins on a new line would start with an empty word.
 */
const words = (text: string) => text.trim().split(/\s+/);

/** The tags that Asha follows are more than a page shows; so are the others. */
const followedByAsha: Record<Category | 'NONE', string[]> = {
  WORK: words(`
    design startups writing r&d mentoring architecture data hiring teaching accessibility typography prototyping illustration branding
    healthtech fintech manufacturing logistics retail hospitality animation gamedesign filmmaking sounddesign textiles fashion
    webdevelopment sidejobs toys colour designsystems wireframes userresearch portfolio freelancing remotework leadership
    publicspeaking negotiation pricing marketing storytelling copywriting communities fundraising socialimpact education
    sustainability cleanenergy water urbanplanning publictransport farming journalism publishing translation museums crafts furniture
    packaging letterpress mobileapps opensource privacy ethics research statistics maps libraries exhibitions workshops
    productmanagement`),
  LIFE: words('food books cycling tea theatre monsoon trekking pottery'),
  BOTH: words('bengaluru photography'),
  NONE: words('rainwater secondhand nightsky'),
};

/**
 * These tags are created by Lakshmi and those above by Asha. A name should stand in one of the two
 * lists only, since each entry becomes a row of its own.
 */
const others: Record<'WORK' | 'LIFE', string[]> = {
  WORK: words(`
    engineering c++ accounts machinelearning robotics cloud databases security networks embedded semiconductors python testing quality
    safety structures bridges roads railways aviation shipping harbours electricvehicles batteries solar windpower mining steel chemistry
    pharmacy biotech medicine nursing dentistry psychology socialwork law contracts patents taxes audit banking insurance investing
    realestate construction procurement customerservice sales humanresources training careers internships exams governance publicpolicy
    diplomacy marinescience geology weather veterinary optics`),
  LIFE: words(`
    music chess gardening running travel काम yoga meditation swimming cricket football badminton tabletennis hockey hiking camping
    birdwatching wildlife dogs cats astronomy history heritage festivals diwali eid christmas onam carnatic jazz guitar tabla singing
    dance painting sketching calligraphy knitting sewing origami woodwork baking streetfood filtercoffee mangoes spices parenting
    grandparents weddings reunion nostalgia movies oldsongs radio podcasts poetry ghazals comics puzzles boardgames trains motorbikes
    sleep seaside balconies`),
};

/**
 * Their place at the front of the neighbours' list makes these the most followed. Each must also
 * stand in one of the lists above, or following it throws.
 */
const talkedAbout = words(`
  food design travel writing books architecture music startups history photography mentoring cycling teaching engineering
  gardening running data nightsky storytelling hiring monsoon birdwatching trains chess typography reunion parenting`);

/**
 * The keys are those of the members, and each list runs from the oldest follow to the newest.
 */
const followed: Record<string, string[]> = {
  ben: words('engineering architecture cycling bengaluru bridges harbours structures'),
  chitra: words('data c++ books nightsky statistics weather'),
  lakshmi: words('teaching books music writing history heritage libraries'),
  meera: words('engineering c++ hiring running bengaluru design opensource'),
  ravi: words('food gardening bengaluru startups spices streetfood filtercoffee'),
  fatima: words('architecture design photography travel heritage'),
  gurpreet: words('cycling running food trekking'),
  noor: words('books writing काम music libraries poetry'),
  // Asha's oldest friend shares more with her than a profile shows at first.
  kavya: words(`
    journalism writing storytelling copywriting publishing translation libraries museums
    monsoon books tea theatre trekking cycling food pottery bengaluru photography poetry`),
  tara: words('medicine parenting books seaside'),
  rahul: words('startups batteries cleanenergy hiring fundraising'),
  zoya: words('marinescience research seaside food'),
  vikram: words('law ethics history mangoes'),
  leela: words('teaching gardening grandparents food bengaluru'),
  imran: words('harbours shipping seaside cricket'),
  esther: words('music singing teaching theatre'),
};

const interests = {
  alert: words('data tides nightsky'),
  interest: words('reading stargazing kayaking filmclub'),
};

/**
 * The tags are stored by name as JSON, not by id, so a misspelt one would not be noticed here.
 */
const categories: Record<string, string> = {
  'Work and career': 'mentoring hiring startups leadership publicspeaking freelancing',
  'Arts and culture': 'books music theatre photography poetry heritage',
  'Body and mind': 'running yoga cycling swimming trekking sleep',
  'Home and food': 'food gardening filtercoffee baking parenting balconies',
};

export function seedHashtags(seed: Seed): void {
  addHashtags(seed);
  // Asha's list is turned round because follow() dates the last name newest. Read from the newest
  // follow back, her tags then come in the order written above, with design first.
  for (const [key, names] of Object.entries({ asha: Object.values(followedByAsha).flat().toReversed(), ...followed })) {
    follow(seed, key, names);
  }
  // Neighbours follow what is talked about most; the last one follows nothing.
  const all = [
    ...new Set([...talkedAbout, ...followedByAsha.WORK, ...followedByAsha.LIFE, ...others.LIFE, ...others.WORK]),
  ];
  // The number counts from 1, as the keys do, so member1 is the neighbour at index 0.
  for (let n = 1; n < 120; n++) {
    // Squaring a fraction between 0 and 1 pulls it towards 0, the front of the list. Member 1
    // starts with 373 / 997, about 0.37, whose square of 0.14 picks a tag 14 percent down the
    // list. The fraction stays below 1, so the index stays inside the list.
    const names = Array.from(
      { length: 3 + (n % 5) },
      (_, k) => all[Math.floor((((n * 373 + k * 613) % 997) / 997) ** 2 * all.length)],
    );
    // Different fractions can land on the same tag. The set drops the repeats, so a member may
    // follow fewer tags than were drawn.
    follow(seed, `member${n}`, [...new Set(names)]);
  }
  for (const [kind, names] of Object.entries(interests)) {
    names.forEach((name, position) =>
      seed.db.insert('interests', { member_id: memberNamed(seed, 'chitra'), kind, position, name }),
    );
  }
  // The position keeps the order in which the categories are written. The shown name only gets a
  // capital: publicspeaking becomes Publicspeaking.
  Object.entries(categories).forEach(([name, tags], position) =>
    seed.db.insert('interest_categories', {
      position,
      name,
      hashtags: JSON.stringify(
        words(tags).map(tag => ({ name: tag, pretty_name: tag[0].toUpperCase() + tag.slice(1) })),
      ),
    }),
  );
}

function addHashtags(seed: Seed): void {
  // Each tag is three days younger than the one before, the first being 697 days old. After 233
  // tags the age would pass zero and the dates would lie in the future.
  let age = 700;
  for (const tags of [others, followedByAsha]) {
    for (const [category, names] of Object.entries(tags)) {
      for (const name of names) {
        seed.db.insert('hashtags', {
          name,
          folded: folded(name),
          category: category === 'NONE' ? '' : category,
          created_by: memberNamed(seed, tags === others ? 'lakshmi' : 'asha'),
          created_at: ago(seed, { days: (age -= 3) }),
        });
      }
    }
  }
}

/**
 * The first name gets the oldest date and the last is 6 days old: three names are dated 8, 7 and 6
 * days ago.
 */
function follow(seed: Seed, key: string, names: string[]): void {
  const member_id = memberNamed(seed, key);
  names.forEach((name, order) =>
    seed.db.insert('hashtag_follows', {
      member_id,
      hashtag_id: hashtagNamed(seed, name),
      followed_at: ago(seed, { days: 5 + names.length - order }),
    }),
  );
}

/**
 * Throws instead of returning nothing, so that a misspelt tag stops the filling at once.
 */
export function hashtagNamed({ db }: Seed, name: string): number {
  const id = db.value<number>('SELECT id FROM hashtags WHERE name = ?', [name]);
  if (!id) throw new Error(`The demo community has no #${name}`);
  return id;
}
