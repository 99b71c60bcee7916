/*
 * Lists the favourite numbers of a line, describes the form to add one, and adds it. All three
 * routes start from the customer's own line, whose `favorites` holds the plan with its numbers and
 * slots, or nothing if no plan was bought. Adding a number changes this plan in place, so the next
 * list contains it and shows one free slot less.
 */
import type { FavoriteForm, FavoriteNumbers, NumberCheck } from '@core/records/offers';
import { DiallingCode } from '../../src/app/core/names/countries';
import type { BackEnds } from '../back-ends/back-ends';
import { button, dateText, shown } from '../back-ends/values';
import { factsOf } from '../countries';
import { refuse } from '../http/endpoints';

/**
 * Declares the endpoints for favourite numbers, which a line calls without limits. They can be added, but not changed.
 */
export function favoriteRoutes({ app, content, world }: BackEnds): void {
  // Guatemala has the same addresses on another back end, so all routes below are declared on the
  // one chosen here.
  const backEnd = world.country === 'GT' ? app : content;
  const subscriber = '/api/v2.0/mobile/favorites/subscribers/:number';

  backEnd.get(`${subscriber}/plans?_format=json`, (call): FavoriteNumbers => {
    const { favorites } = call.ownLine();
    const config = { title: shown('Números Favoritos'), actions: { acquirePlan: button('Comprar paquete') } };
    // Without a plan the list is replaced by a marker and a hint, but the title and the button to
    // buy a package are still sent.
    if (!favorites) {
      return {
        data: { noData: { value: 'empty' }, message: 'Compra un paquete y elige a quién llamar sin límites.' },
        config,
      };
    }
    const { id, name, until, numbers, slots } = favorites;
    // Fills the list up to the number of slots: a plan with 5 slots and 2 numbers gets 3 free
    // entries, and a full plan none.
    const free = Array.from({ length: slots - numbers.length }, () => ({
      show: true,
      value: 'empty',
      formatValue: 'Disponible',
    }));
    return {
      data: {
        favoritePlans: [
          {
            name: { show: true, value: name, formatValue: name },
            expirationDate: { show: true, formatValue: `Vence el ${dateText(until)}` },
            favoritePlan: { value: id, formatValue: id },
            favoriteNumbers: [
              ...numbers.map((number) => ({ show: true, value: number, formatValue: number })),
              ...free,
            ],
          },
        ],
      },
      config,
    };
  });

  backEnd.get(`${subscriber}/favoriteform?_format=json`, (call): FavoriteForm => {
    // The same length serves as minimum and maximum, so the form takes only complete numbers
    // without the dialling code.
    const { length } = factsOf(call.ownLine().country).mobile;
    return {
      config: {
        form: {
          registerFavorite: {
            description: shown('Ingresa el número que deseas añadir como favorito'),
            msisdn: {
              ...shown('', 'Número favorito'),
              placeholder: '0'.repeat(length),
              validations: { minlength: length, maxlength: length },
            },
          },
        },
        actions: { cancel: button('Cancelar'), continue: button('Añadir') },
      },
    };
  });

  backEnd.post(`${subscriber}/plans/:plan`, (call): NumberCheck => {
    const line = call.ownLine();
    const { favoriteNumber, favoriteClass } = call.requireFields('favoriteNumber', 'favoriteClass');
    const { favorites } = line;
    // Without a plan `favorites?.id` is undefined and differs from the id in the path, so this
    // also refuses lines that have no favourites. The code below relies on that when it reads
    // `favorites.numbers`.
    if (favoriteClass !== 'EXNET' || favorites?.id !== call.path['plan']) throw refuse(400, 'Este plan no existe.');
    // Customers type the number without the dialling code, but lines are found with it. The result
    // is the line itself, which allows the comparison with the customer's own line below. The
    // first reason that applies is reported, so an unknown number is named as such even if the
    // plan is full.
    const isLine = world.mobileLine(DiallingCode[line.country] + favoriteNumber);
    // Answer with the status 200 even if the favourite number is refused, as the real back ends do.
    const problem =
      (!isLine && 'El número ingresado no pertenece a Norvo.') ||
      (isLine === line && 'Es tu propio número.') ||
      (favorites.numbers.includes(favoriteNumber) && 'Este número ya es tu favorito.') ||
      (favorites.numbers.length === favorites.slots && 'Tu plan ya tiene todos sus números.');
    const text = problem || `Ya puedes llamar sin límites al ${favoriteNumber}.`;
    // Stores the number as it was typed, without the dialling code, because the search for
    // duplicates above compares it in this form.
    if (!problem) favorites.numbers.push(favoriteNumber);
    return { data: { result: { value: !problem, formattedValue: text, message: text, show: true } } };
  });
}
