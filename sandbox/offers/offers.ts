/*
 * Serves the shop for packages and top-ups: the offers for a line, a better offer, links to share,
 * the choice of another recipient and the amounts of a top-up. Nothing is bought here; the routes
 * only read the catalogue and the lines. Prices are kept in dollars and converted for the line's
 * country when an answer is built. `sectionsFor` groups the catalogue for the list of offers, and
 * `productOf` turns each entry into the form that the app reads.
 */
import type {
  AvailableOffers,
  NumberCheck,
  OfferCategory,
  OfferLink,
  OfferProduct,
  OfferSection,
  RecipientForm,
  RecommendedOffer,
  RechargeAmounts,
  ThirdPartyPackage,
} from '@core/records/offers';
import type { BackEnds } from '../back-ends/back-ends';
import { button, link, shown, validityOf } from '../back-ends/values';
import { factsOf, moneyText, price } from '../countries';
import { refuse } from '../http/endpoints';
import { requireMobileLine, takesTopUps, topUpLimits } from '../payments/purchases';
import { offers, type Offer } from '../world/catalogue';
import { isMobile, type Line } from '../world/lines';

const subscriber = '/api/v2.0/mobile/upselling/subscribers/:number';

export function offerRoutes({ app, world }: BackEnds): void {
  app.get(
    '/api/v2.0/:accountType/upselling/subscribers/:number/availableoffers?_format=json&[targetmsisdn]',
    (call): AvailableOffers => {
      const line = call.ownLine();
      // The word in the path has to fit the customer's own line, not the receiver's: a mobile line
      // is asked for under "mobile", any other under "home".
      call.requirePathWord('accountType', [isMobile(line) ? 'mobile' : 'home']);
      const target = call.query['targetmsisdn'];
      // Without a target the customer buys for their own line.
      const receiver = target ? requireMobileLine(world, target) : line;
      // A home line that buys for itself gets an empty list, since the packages are for mobile
      // lines. The comparison is by identity, so customers who enter their own number as the
      // target still see everything that their line can buy.
      return {
        data: { sections: isMobile(receiver) ? sectionsFor(receiver, receiver === line) : [] },
        config: { imagePath: '/assets/tab-view', actions: { share: link('Compartir oferta') } },
      };
    },
  );

  app.get(`${subscriber}/profiling?_format=json&[amount]&offerId&[category]`, (call): RecommendedOffer => {
    const { country } = call.ownLine();
    // Only the offer 2001 has a better one, the offer 1003. For other offers this is false, and
    // the empty data below means that there is nothing to recommend.
    const better = call.query['offerId'] === '2001' && offers.find(({ id }) => id === '1003');
    if (!better) return { data: {} };
    const amount = price(country, better.dollars);
    return {
      data: {
        profiling: {
          offerId: { value: better.id },
          amount: { value: amount, formattedValue: moneyText(country, amount), show: true },
          description: shown(better.name),
          features: { items: [{ value: 'Datos' }, { value: 'Redes sociales' }] },
          period: shown(`${better.days} días`, 'Vigencia:'),
        },
      },
      config: {
        title: shown('¿Y si mejor navegas más?'),
        actions: { acquiredOffer: button('Lo quiero'), dismiss: button('No, gracias') },
      },
    };
  });

  app.post('/api/v2.0/:accountType/deeplinks/subscribers/:number/link?_format=json', (call): OfferLink => {
    call.requirePathWord('accountType', [isMobile(call.ownLine()) ? 'mobile' : 'home']);
    // `type` is required like the other two fields, although the link doesn't contain it.
    const { category, productId } = call.requireFields('category', 'productId', 'type');
    // From here on the id is known to be one from the catalogue, so it goes into the link as it
    // is.
    if (!offers.some(({ id }) => id === productId)) throw refuse(404, 'La oferta ya no está disponible.');
    // The category is encoded because labels can contain spaces or accents. Within this handler
    // the name `link` hides the imported function.
    const link = `${call.origin}/mobile/purchase?category=${encodeURIComponent(category)}&productId=${productId}`;
    return { data: { link, message: shown('Copiamos el enlace de la oferta. Compártelo con quien quieras.') } };
  });

  app.get(`${subscriber}/thirdpartypurchase?_format=json`, (call): ThirdPartyPackage => {
    call.ownLine();
    return {
      config: {
        imagePath: { url: `${call.origin}/backend/pictures` },
        thirdPartyPurchase: { banner: { show: true, url: 'regalo.svg' }, subtitle: shown('Regala un paquete') },
        description: 'Compra un paquete para otro número Norvo y llega al instante.',
        actions: { start: button('Elegir número') },
      },
    };
  });

  app.get(`${subscriber}/recipients?_format=json`, (call): RecipientForm => {
    // The length follows the country of the customer's line; the placeholder shows as many zeros
    // as the number has digits.
    const { length } = factsOf(call.ownLine().country).mobile;
    // Allow phone numbers with one more digit in Paraguay, where customers often type a leading zero.
    const maxlength = world.country === 'PY' ? length + 1 : length;
    return {
      config: {
        title: shown('Otro número'),
        description: 'Ingresa el número Norvo que recibirá tu compra.',
        forms: {
          addRecipient: {
            fields: {
              msisdn: {
                ...shown('', 'Número de teléfono'),
                type: 'tel',
                placeholder: '0'.repeat(length),
                validations: { minlength: length, maxlength },
              },
            },
          },
        },
        actions: { cancel: button('Cancelar'), continue: button('Continuar') },
      },
    };
  });

  app.get(`${subscriber}/status?type&targetmsisdn&_format=json`, (call): NumberCheck => {
    call.ownLine();
    const { type, targetmsisdn } = call.query;
    // A missing type is refused here as well, because undefined isn't in the list.
    if (!['recharge', 'packets', 'packetsTopups'].includes(type)) throw refuse(400, `"type" can't be "${type}"`);
    const line = world.mobileLine(targetmsisdn);
    // The first reason that applies becomes the text of the answer. A line without top-ups is
    // refused only for the type "recharge", so it can still receive packages.
    const problem =
      (!line && 'El número ingresado no pertenece a Norvo.') ||
      (line?.account.maintenanceMode && 'Este número no está disponible ahora.') ||
      (type === 'recharge' && line && !takesTopUps(line) && 'Esta línea no admite recargas.');
    // If there is no problem, a line was found, so the text always names a number. The refusal is
    // told by `value` in a normal answer, not by an error status.
    const text = problem || `Comprarás para el número ${line?.account.displayId}.`;
    return { data: { result: { value: !problem, formattedValue: text, show: true } } };
  });

  app.get('/api/v2.0/mobile/upselling/rechargeamounts?targetMsisdn&_format=json', (call): RechargeAmounts => {
    // This address names no line of the customer, so country, currency and limits all come from
    // the line that is topped up.
    const line = requireMobileLine(world, call.query['targetMsisdn']);
    // Lines that can't be topped up are refused before their limits are read.
    if (!takesTopUps(line)) throw refuse(400, 'Esta línea no admite recargas.');
    const { country } = line;
    const { min, max } = topUpLimits(line);
    return {
      config: {
        title: shown('Recargas'),
        form: {
          rechargeDetail: {
            msisdn: { label: 'Número a recargar', show: true },
            rechargeAmounts: {
              show: true,
              label: 'Selecciona el monto',
              options: [2, 5, 10, 20].map((dollars) => {
                // The suggested amounts are 2, 5, 10 and 20 dollars, converted to the currency of
                // the line's country. The number is what the app sends on, and the text beside it
                // is for display.
                const value = price(country, dollars);
                return { show: true, value, formattedValue: moneyText(country, value) };
              }),
            },
            otherAmount: {
              label: 'Otro monto',
              placeholder: String(min),
              description: `De ${moneyText(country, min)} a ${moneyText(country, max)}`,
              // The back end sends the limits of a top-up as texts.
              validations: {
                required: true,
                min: `${min}`,
                max: `${max}`,
                decimals: `${factsOf(country).money.decimals}`,
              },
            },
          },
        },
        actions: {
          changeMsisdn: link('Cambiar número'),
          otherValue: link('Otro monto'),
          continue: button('Continuar'),
        },
      },
    };
  });
}

/**
 * Groups the catalogue into the sections of the shop. Another customer's line gets only internet
 * and minutes; roaming and top-ups are added for the customer's own line.
 */
function sectionsFor(line: Line, isOwn: boolean): OfferSection[] {
  const { country } = line;
  const categoriesOf = (section: Offer['section']): OfferCategory[] => {
    const inSection = offers.filter((offer) => offer.section === section);
    // A set keeps the order of first appearance, so the catalogue decides the order of categories:
    // offers of the categories A, B, A give A, B.
    const labels = [...new Set(inSection.map(({ category }) => category))];
    // Only the first category of a section starts expanded.
    return labels.map((label, place) => ({
      label,
      show: true,
      expand: place === 0,
      products: inSection.filter(({ category }) => category === label).map((offer) => productOf(country, offer)),
    }));
  };
  // The category for promotions has a text in place of its list of products, so code that reads
  // `products` has to expect both.
  const sections: OfferSection[] = [
    {
      class: 'internet',
      label: 'Internet',
      show: true,
      banner: { show: true, title: 'Más internet', description: 'Tus paquetes se suman a los que ya tienes.' },
      categories: [
        ...categoriesOf('internet'),
        { label: 'Promociones', show: true, products: 'No hay promociones disponibles' },
      ],
    },
    { class: 'minutes-sms', label: 'Minutos y SMS', show: true, categories: categoriesOf('minutes-sms') },
  ];
  // The sections added below depend on the line being the customer's own, so this return has to
  // stay before them.
  if (!isOwn) return sections;
  // Roaming has one more level than the other sections: its categories are nested as subcategories
  // of a single category.
  sections.push({
    class: 'roaming',
    label: 'Roaming',
    show: true,
    categories: [{ label: 'Destinos', show: true, subcategories: categoriesOf('roaming') }],
  });
  if (takesTopUps(line)) {
    // The section has another class in Colombia, while its label is the same everywhere.
    const name = country === 'CO' ? 'recargas' : 'recharges';
    // Top-ups have no products, so a text takes the place of the list of categories.
    sections.push({ class: name, label: 'Recargas', show: true, categories: 'Sin categorías' });
  }
  return sections;
}

/**
 * Describes an offer with the price in the country's currency. The price has two forms: a plain
 * number in Guatemala, and a list with one amount and its currency elsewhere.
 */
function productOf(country: Line['country'], offer: Offer): OfferProduct {
  const amount = price(country, offer.dollars);
  const { currencyId } = factsOf(country).money;
  // Collects the apps of all contents in one list: contents with the apps X and Y, and others
  // without apps, give X, Y. If the list is empty, the offer shows neither tags nor the button to
  // share it.
  const apps = offer.contents.flatMap((contents) => contents.apps ?? []);
  return {
    offerId: shown(offer.id),
    offerName: { ...shown(offer.name), ...(offer.renews && { class: 'autopackets' }) },
    price: {
      value: country === 'GT' ? amount : [{ amount, currencyId }],
      formattedValue: moneyText(country, amount),
      show: true,
    },
    description: shown(offer.description),
    tags: { show: apps.length > 0, imageName: apps },
    validity: validityOf(offer),
    share: { show: apps.length > 0 },
  };
}
