/** Each line begins with a code of two letters. @param {string} list */
export const readPlaces = (list) =>
  list
    .trim()
    .split('\n')
    .flatMap((line) =>
      line
        .slice(3)
        .split(', ')
        .map((place) => {
          // The part before "=" holds the names to show, the part after it the name to look up.
          // The default of `source` reads `names`, so `names` has to come first in the pattern.
          // "Cologne=Koln" gives the names "Cologne" and the source "Koln"; "Kyiv/Kiev" has no
          // "=", so its source is the first name, "Kyiv". The source must be spelt in plain
          // letters with the same capitals as in the data, since `cityFinder` compares it with
          // names that went through `toAscii` and were cut at a comma. A source that matches
          // nothing makes it throw.
          const [names = '', source = names.split('/')[0] ?? ''] = place.split('=')
          // The code is the line's first two characters, and the cut at 3 above also drops the
          // space after it. Whether it means a country or a state is up to the caller. One code
          // may begin several lines, as OH does among the namesakes, since each place carries its
          // own. `makeCities` turns every name into a row of its own with the same point, so
          // "Delhi/New Delhi" gives two rows at the place found for "Delhi". Places come out in
          // the order they are listed, which decides between equal names in the world's list:
          // London under GB stays ahead of London under CA.
          return { code: line.slice(0, 2), names: names.split('/'), source }
        }),
    )

/**
 * The cities of each country, the better-known place of a shared name first. "A=B" is in the data as B,
 * and "A/B" is one place under two names.
 */
export const worldPlaces = `
GB London, Birmingham, Manchester, Newcastle=Newcastle upon Tyne, Cambridge, Glasgow, Edinburgh, Liverpool, Leeds, Bristol, Sheffield, Cardiff, Belfast, Oxford, Nottingham, Leicester, Southampton
FR Paris, Marseille, Lyon, Toulouse, Nice, Nantes, Strasbourg, Bordeaux, Lille, Montpellier
DE Berlin, Hamburg, Munich, Cologne=Koln, Frankfurt=Frankfurt am Main, Stuttgart, Dusseldorf, Dortmund, Essen, Leipzig, Dresden, Hannover, Nuremberg=Nurnberg, Bremen
IT Rome, Milan, Naples, Turin, Florence, Venice, Bologna, Genoa, Palermo
ES Madrid, Barcelona, Valencia, Seville=Sevilla, Zaragoza, Malaga, Bilbao
PT Lisbon, Porto
NL Amsterdam, Rotterdam, The Hague, Utrecht, Eindhoven
BE Brussels, Antwerp=Antwerpen, Ghent=Gent
LU Luxembourg
CH Zurich, Geneva=Geneve, Basel, Bern, Lausanne
AT Vienna, Graz, Salzburg
IE Dublin, Cork
DK Copenhagen, Aarhus=Arhus
SE Stockholm, Gothenburg=Goteborg, Malmo
NO Oslo, Bergen
FI Helsinki, Tampere
IS Reykjavik
PL Warsaw, Krakow, Lodz, Wroclaw, Poznan, Gdansk
CZ Prague, Brno
SK Bratislava
HU Budapest
RO Bucharest, Cluj-Napoca
BG Sofia
GR Athens, Thessaloniki
HR Zagreb
SI Ljubljana
RS Belgrade
BA Sarajevo
MK Skopje
AL Tirana
EE Tallinn
LV Riga
LT Vilnius
BY Minsk
UA Kyiv/Kiev, Kharkiv, Dnipro, Lviv
MD Chisinau
RU Moscow, Saint Petersburg/St. Petersburg, Novosibirsk, Yekaterinburg, Kazan, Nizhny Novgorod=Nizhniy Novgorod, Samara, Vladivostok
TR Istanbul, Ankara, Izmir, Bursa, Antalya
CY Nicosia
GE Tbilisi
AM Yerevan
AZ Baku
KZ Almaty, Astana=Nur-Sultan
UZ Tashkent
JP Tokyo, Osaka, Yokohama, Nagoya, Sapporo, Fukuoka, Kobe, Kyoto, Hiroshima, Sendai
KR Seoul, Busan, Incheon, Daegu, Daejeon
KP Pyongyang
CN Shanghai, Beijing, Guangzhou, Shenzhen, Chengdu, Chongqing, Tianjin, Wuhan, Xi'an, Hangzhou, Nanjing, Shenyang, Harbin, Dalian, Qingdao, Suzhou, Jinan, Zhengzhou, Changsha, Kunming, Xiamen, Ningbo, Hefei, Dongguan, Foshan, Fuzhou
HK Hong Kong
TW Taipei, Kaohsiung, Taichung
MN Ulaanbaatar=Ulan Bator
IN Mumbai, Delhi/New Delhi, Bengaluru/Bangalore, Hyderabad, Chennai, Kolkata, Ahmedabad, Pune, Surat, Jaipur, Lucknow, Kanpur, Nagpur, Indore, Bhopal, Visakhapatnam, Patna, Vadodara, Kochi=Cochin, Coimbatore, Chandigarh
PK Karachi, Lahore, Islamabad, Faisalabad, Rawalpindi
BD Dhaka, Chittagong
LK Colombo
NP Kathmandu
AF Kabul
SG Singapore
MY Kuala Lumpur, Johor Bahru
TH Bangkok, Chiang Mai
VN Ho Chi Minh City, Hanoi, Da Nang
KH Phnom Penh
LA Vientiane
MM Yangon
PH Manila, Quezon City, Davao, Cebu City
ID Jakarta, Surabaya, Bandung, Medan, Semarang, Makassar
SA Riyadh, Jeddah, Mecca, Medina, Dammam
AE Dubai, Abu Dhabi, Sharjah
QA Doha
KW Kuwait City
BH Manama
OM Muscat
YE Sanaa
IQ Baghdad, Basra=Basrah, Erbil
IR Tehran, Mashhad, Isfahan, Shiraz, Tabriz
IL Jerusalem, Tel Aviv, Haifa
JO Amman
LB Beirut
SY Damascus, Aleppo
EG Cairo, Alexandria, Giza
MA Casablanca, Rabat, Marrakesh
DZ Algiers, Oran
TN Tunis
LY Tripoli
SD Khartoum
ET Addis Ababa
KE Nairobi, Mombasa
UG Kampala
TZ Dar es Salaam
RW Kigali
CD Kinshasa, Lubumbashi
AO Luanda
ZM Lusaka
ZW Harare
MZ Maputo
BW Gaborone
NA Windhoek
ZA Johannesburg, Cape Town, Durban, Pretoria
MG Antananarivo
MU Port Louis
GH Accra, Kumasi
NG Lagos, Abuja, Kano, Ibadan, Port Harcourt
SN Dakar
CI Abidjan
CM Douala, Yaounde
ML Bamako
SO Mogadishu
CA Toronto, Montreal, Vancouver, Calgary, Edmonton, Ottawa, Winnipeg, Quebec City=Quebec, Hamilton, London, Mississauga, Kitchener, Halifax, Victoria, Saskatoon, Regina, St. John's, Fredericton, Charlottetown, Whitehorse, Yellowknife, Iqaluit
MX Mexico City, Guadalajara, Monterrey, Puebla, Tijuana, Leon=Leon de los Aldama, Ciudad Juarez=Juarez, Merida, Cancun, Queretaro=Santiago de Queretaro
GT Guatemala City
HN Tegucigalpa
SV San Salvador
NI Managua
CR San Jose
PA Panama City=Panama
CU Havana
JM Kingston
HT Port-au-Prince
DO Santo Domingo
BS Nassau
TT Port of Spain
BR Sao Paulo, Rio de Janeiro, Brasilia, Salvador, Fortaleza, Belo Horizonte, Curitiba, Manaus, Recife, Porto Alegre, Belem, Goiania, Campinas, Florianopolis
AR Buenos Aires, Cordoba, Rosario, Mendoza
CL Santiago, Valparaiso
CO Bogota, Medellin, Cali, Barranquilla, Cartagena
PE Lima, Arequipa
EC Quito, Guayaquil
VE Caracas, Maracaibo
BO La Paz, Santa Cruz=Santa Cruz de la Sierra
PY Asuncion
UY Montevideo
AU Sydney, Melbourne, Brisbane, Perth, Adelaide, Canberra, Gold Coast, Newcastle, Hobart, Darwin
NZ Auckland, Wellington, Christchurch, Hamilton
FJ Suva
PG Port Moresby`

/** The cities of each state, its capital among them. */
export const usPlaces = `
AL Montgomery, Huntsville, Mobile, Tuscaloosa
AK Anchorage, Juneau, Fairbanks
AZ Phoenix, Tucson, Mesa, Chandler, Gilbert, Glendale, Scottsdale, Tempe, Peoria, Surprise, Flagstaff
AR Little Rock, Fort Smith
CA Los Angeles, San Diego, San Francisco, Fresno, Sacramento, Long Beach, Oakland, Bakersfield, Anaheim, Santa Ana, Riverside, Stockton, Chula Vista, Irvine, Fremont, San Bernardino, Modesto, Fontana, Oxnard, Moreno Valley, Huntington Beach, Santa Clarita, Oceanside, Garden Grove, Rancho Cucamonga, Santa Rosa, Elk Grove, Corona, Hayward, Salinas, Sunnyvale, Torrance, Santa Clara, Berkeley, Palo Alto, Santa Monica, Santa Barbara, Burbank
CO Denver, Colorado Springs, Aurora, Fort Collins, Lakewood, Boulder, Pueblo
CT Hartford, Bridgeport, New Haven, Stamford, Waterbury
DC Washington
DE Dover
FL Jacksonville, Miami, Tampa, Orlando, Tallahassee, Hialeah, Fort Lauderdale, Port St. Lucie=Port Saint Lucie, Cape Coral, Pembroke Pines, Hollywood, Gainesville, Clearwater, West Palm Beach, Fort Myers, Sarasota, Pensacola, Daytona Beach
GA Atlanta, Augusta, Savannah, Macon
HI Honolulu
ID Boise, Idaho Falls
IL Chicago, Joliet, Naperville, Rockford, Evanston, Champaign
IN Indianapolis, Fort Wayne, Evansville, South Bend, Bloomington
IA Des Moines, Cedar Rapids, Davenport, Iowa City
KS Wichita, Overland Park, Topeka, Olathe
KY Louisville, Lexington, Frankfort, Bowling Green
LA New Orleans, Baton Rouge, Shreveport, Lafayette
ME Bangor
MD Baltimore, Annapolis, Rockville, Frederick
MA Boston, Worcester, Lowell, Quincy
MI Detroit, Grand Rapids, Lansing, Ann Arbor, Flint, Dearborn, Kalamazoo
MN Minneapolis, Saint Paul, Duluth
MS Jackson, Gulfport, Biloxi
MO Kansas City, St. Louis, Springfield, Jefferson City, Independence
MT Helena, Billings, Missoula, Bozeman
NE Omaha, Lincoln
NV Las Vegas, Henderson, Reno, Carson City, North Las Vegas
NH Concord, Nashua
NJ Trenton, Newark, Jersey City, Paterson, Elizabeth, Princeton, Atlantic City, Hoboken
NM Santa Fe, Albuquerque, Las Cruces
NY New York=New York City, Albany, Buffalo, Rochester, Yonkers, Syracuse, White Plains, Ithaca
NC Raleigh, Charlotte, Greensboro, Durham, Winston-Salem, Fayetteville, Wilmington, Asheville, Cary
ND Bismarck, Fargo, Grand Forks
OH Columbus, Cleveland, Cincinnati, Toledo, Akron, Dayton, Youngstown
OK Oklahoma City, Tulsa, Norman
OR Salem, Portland, Eugene, Bend
PA Harrisburg, Philadelphia, Pittsburgh, Allentown, Erie, Scranton, Lancaster
PR San Juan
RI Providence, Newport
SC Columbia, Charleston, Greenville, Myrtle Beach
SD Pierre, Sioux Falls, Rapid City
TN Nashville, Memphis, Knoxville, Chattanooga, Clarksville
TX Austin, Houston, San Antonio, Dallas, Fort Worth, El Paso, Arlington, Corpus Christi, Plano, Laredo, Lubbock, Garland, Irving, Amarillo, Grand Prairie, Brownsville, Pasadena, McKinney, Frisco, Killeen, McAllen, Mesquite, Waco, Denton, Midland, Odessa, Abilene, Beaumont, Round Rock, Galveston
UT Salt Lake City, Provo, West Valley City, Ogden, St. George=Saint George
VT Montpelier, Burlington
VA Richmond, Virginia Beach, Norfolk, Chesapeake, Newport News, Hampton, Roanoke, Charlottesville
WA Olympia, Seattle, Spokane, Tacoma, Bellevue, Everett, Kent, Redmond
WV Huntington, Morgantown
WI Madison, Milwaukee, Green Bay, Kenosha
WY Cheyenne, Casper`

/** US places that share their name with a better-known one, after it in the order they are listed. */
export const usNamesakes = `
TX Paris
FL St. Petersburg, Melbourne, Naples, Venice
GA Rome, Athens, Columbus
SC Florence
AL Birmingham, Madison
NH Manchester
MA Cambridge, Springfield
WA Vancouver
OH Hamilton
CA San Jose, Glendale, Richmond, Pasadena
VA Alexandria, Arlington
NC Jacksonville
ME Portland, Augusta
KS Kansas City
IL Aurora, Peoria, Springfield
MN Rochester, Bloomington
AR Fayetteville
OR Springfield
OH Springfield
WY Jackson
TN Jackson
NE Bellevue
WV Charleston
MO Columbia
DE Wilmington`

/** Further names of places that are listed already, and the boroughs of New York. */
export const usSecondNames = `
MN St. Paul=Saint Paul
MO Saint Louis=St. Louis
NY New York City
DC Washington DC=Washington
NY Brooklyn, Queens, Bronx=The Bronx, Manhattan`
